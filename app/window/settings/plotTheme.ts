import { rString } from '../../shared/rText';
import type { PlotTheme } from '../../shared/settings';

/** The themes of ggplot2 itself; the others come from the package ggthemes. */
const ownThemes = /^theme_(bw|classic|dark|gray|grey|light|linedraw|minimal|test|void)\(/;

/** The R text that gives a chart its theme and the look of its text; it follows a plus sign. */
export function getThemeStr(theme: PlotTheme): string {
  const { thFontFamily, thFontFace, lblFontColor, lblFontSize, horizontalAdj, verticalAdj } = theme;
  return `
  ${ownThemes.test(theme.plotTheme) ? '' : 'ggthemes::'}${theme.plotTheme} +
  theme(text = element_text(
    family = ${rString(thFontFamily)}, face = ${rString(thFontFace)}, color = ${rString(lblFontColor)},
    size = ${lblFontSize}, hjust = ${horizontalAdj}, vjust = ${verticalAdj}))`;
}
