import { rString } from '../../shared/rText';
import type { PlotTheme } from '../../shared/settings';

/** The R text that gives a chart its theme and the look of its text; it follows a plus sign. */
export function getThemeStr(theme: PlotTheme): string {
  const { thFontFamily, thFontFace, lblFontColor, lblFontSize, horizontalAdj, verticalAdj } = theme;
  return `
  ${theme.plotTheme} +
  theme(text = element_text(
    family = ${rString(thFontFamily)}, face = ${rString(thFontFace)}, color = ${rString(lblFontColor)},
    size = ${lblFontSize}, hjust = ${horizontalAdj}, vjust = ${verticalAdj}))`;
}
