import { expect, test } from 'vitest';
import { DefaultTheme } from '../../shared/settings';
import { rememberPlotTheme, themeRsyntax } from './current';

test('a chart gets no theme before one has come, then the theme with its gaps filled', () => {
  expect(themeRsyntax()).toBe('');
  rememberPlotTheme({ ...DefaultTheme, plotTheme: 'theme_few()', lblFontSize: '', horizontalAdj: '0' });
  expect(themeRsyntax()).toBe(`
  ggthemes::theme_few() +
  theme(text = element_text(
    family = "sans", face = "plain", color = "#000000",
    size = 12, hjust = 0, vjust = 0.5))`);
});
