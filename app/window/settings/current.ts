import { DefaultAppConfigurations, DefaultTheme, type PlotTheme, type Settings } from '../../shared/settings';
import { getThemeStr } from './plotTheme';

let settings: Settings = { ...DefaultAppConfigurations };
let plotTheme: PlotTheme = { ...DefaultTheme };
let suffix = '';

/** The settings that the host last sent. */
export const currentSettings = (): Settings => settings;

/** The plot theme that the host last sent. */
export const currentPlotTheme = (): PlotTheme => plotTheme;

/** What a chart's R text ends with: the theme call and the look of its text. Empty until a theme has come. */
export const themeRsyntax = (): string => suffix;

export function rememberSettings(applied: Settings) {
  settings = applied;
}

export function rememberPlotTheme(applied: PlotTheme) {
  plotTheme = applied;
  suffix = getThemeStr(applied);
}
