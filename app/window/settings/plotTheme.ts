import { rString } from '../../shared/rText';
import type { PlotTheme } from '../../shared/settings';

/** The R text that gives a chart its theme and the look of its text; it follows a plus sign. */
export function getThemeStr(theme: PlotTheme): string {
  const text = [
    `family=${rString(theme.thFontFamily)}`,
    `face=${rString(theme.thFontFace)}`,
    `color=${rString(theme.lblFontColor)},size=${theme.lblFontSize}`,
    `hjust=${theme.horizontalAdj},vjust=${theme.verticalAdj}`,
  ];
  return `\n\t${theme.plotTheme} + \n\ttheme(text=element_text(${text.join(',\n\t')}))`;
}
