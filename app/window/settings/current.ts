import { DefaultAppConfigurations, DefaultTheme, type PlotTheme, type Settings } from '../../shared/settings';
import { getThemeStr } from './plotTheme';

let settings: Settings = DefaultAppConfigurations;
let plotTheme: PlotTheme = DefaultTheme;
let suffix = '';

/** The settings that the host last sent. */
export const currentSettings = (): Settings => settings;

/** The plot theme that the host last sent. */
export const currentPlotTheme = (): PlotTheme => plotTheme;

/** What a chart's R text ends with: the theme call and the look of its text. Empty until a theme has come. */
export const themeRsyntax = (): string => suffix;

export function rememberSettings(applied: Partial<Settings>) {
  settings = { ...DefaultAppConfigurations, ...filled(applied) };
}

export function rememberPlotTheme(applied: Partial<PlotTheme>) {
  plotTheme = { ...DefaultTheme, ...filled(applied) };
  suffix = getThemeStr(plotTheme);
}

/** A record without the fields that hold nothing: they fall back to their defaults. */
function filled<Fields extends object>(record: Fields): Partial<Fields> {
  const held = Object.entries(record).filter(
    ([, value]) => value !== null && value !== undefined && value !== '',
  );
  return Object.fromEntries(held) as Partial<Fields>;
}
