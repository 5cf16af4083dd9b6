import { rString } from '../../shared/rText';
import type { Settings } from '../../shared/settings';
import { send } from '../host';

const rLogical = (value: boolean) => String(value).toUpperCase();

/** Those that decide which figures a result shows. Reports begin with them, too. */
export const figureSettings = (settings: Settings) => [
  `KivoSetDecimalDigitSetting(decimalDigitSetting =  ${settings.decimaldigits});`,
  `KivoSetEngNotationSetting(engNotationSetting = ${rLogical(settings.scinotation)});`,
  `KivoSetPvalueDisplaySetting(showActualPValueInOutput = !${rLogical(settings.pvalue)}, ` +
    `pvalueDropAsterisk=${rLogical(settings.dropasterisk)});`,
  `KivoSetTableDisplayLimits(maxOutputTables = ${settings.maxtblperanalysis}, ` +
    `maxRowLimit = ${settings.maxrowsperouttbl}, maxColLimit = ${settings.maxcolsperouttbl});`,
];

/** Decides which texts of new datasets become factors. */
export const factorSetting = (settings: Settings) =>
  `KivoSetMaxFactor(maxFactor = ${settings.factorCreationControl ? settings.maxfactorcount : -1});`;

/** The calls that make the R session print as the settings say. */
export function rSideSettings(settings: Settings, onMac: boolean): string {
  const echo = rLogical(settings.showInlineSyntax);
  const helpServer = onMac || settings.disableDyanmicRHelp ? 'R_none' : 'R_parallel';
  const formatting = (latex: string) =>
    'KivoSetKableAndRmarkdownFormatting(KivoKableFormatting = TRUE, KivoRmarkdownFormatting = FALSE, ' +
    `KivoLaTeXFormatting = ${latex}, KivoTextFormatting=FALSE);`;
  const tables = settings.showLaTex
    ? [
        formatting('TRUE'),
        'KivoSetHtmlStylingSetting(tableTheme = "kable_styling", latex_hold_position = FALSE, ' +
          'latex_scale_down = FALSE, fullWidthDisplay = FALSE, tableHeaderBackgroundColor = "", striped = FALSE);',
      ]
    : [
        formatting('FALSE'),
        `KivoSetHtmlStylingSetting(tableTheme = ${rString(settings.outputTableTheme)}, ` +
          `fontFamily = ${rString(settings.outputTableFont)}, tableHeaderBackgroundColor = "", ` +
          'fullWidthDisplay = FALSE, columHeaderScrollFixed = ' +
          `${rLogical(settings.outputTableTheme === 'kable_styling')}, fontSize = ${settings.outputTableFontSize});`,
      ];

  return [
    ...figureSettings(settings),
    `KivoSetRCommandDisplaySetting(echo = ${echo}, echoInline = ${echo});`,
    ...tables,
    `KivoSetRHelpHTTPServer(RHelpHTTPServer = "${helpServer}");`,
    factorSetting(settings),
    `KivoSetLaTexColSpacing(colSpacing = ${settings.outputTableLaTexColSpace});`,
  ].join('\n');
}

export function applyRsideSettings(settings: Settings) {
  const onMac = navigator.platform.startsWith('Mac');
  return send('runR', { cmd: rSideSettings(settings, onMac), eval: true, datasetName: '' });
}
