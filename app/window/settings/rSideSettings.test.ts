import { expect, test } from 'vitest';
import { DefaultAppConfigurations, type Settings } from '../../shared/settings';
import { currentSettings, rememberSettings } from './current';
import { rSideSettings } from './rSideSettings';

function write(changed: { [Key in keyof Settings]?: Settings[Key] | null }, onMac = false): string {
  rememberSettings({ ...DefaultAppConfigurations, ...changed } as Settings);
  return rSideSettings(currentSettings(), onMac);
}

test('the defaults', () => {
  expect(write({}).split('\n')).toEqual([
    'KivoSetDecimalDigitSetting(decimalDigitSetting =  4);',
    'KivoSetEngNotationSetting(engNotationSetting = TRUE);',
    'KivoSetPvalueDisplaySetting(showActualPValueInOutput = !FALSE, pvalueDropAsterisk=FALSE);',
    'KivoSetTableDisplayLimits(maxOutputTables = 99, maxRowLimit = 2000, maxColLimit = 99);',
    'KivoSetRCommandDisplaySetting(echo = FALSE, echoInline = FALSE);',
    'KivoSetKableAndRmarkdownFormatting(KivoKableFormatting = TRUE, KivoRmarkdownFormatting = FALSE, KivoLaTeXFormatting = FALSE, KivoTextFormatting=FALSE);',
    'KivoSetHtmlStylingSetting(tableTheme = "kable_styling", fontFamily = "PT Sans", tableHeaderBackgroundColor = "", fullWidthDisplay = FALSE, columHeaderScrollFixed = TRUE, fontSize = 12);',
    'KivoSetRHelpHTTPServer(RHelpHTTPServer = "R_parallel");',
    'KivoSetMaxFactor(maxFactor = 30);',
    'KivoSetLaTexColSpacing(colSpacing = 4);',
  ]);
});

test.each<[changed: Parameters<typeof write>[0], written: string, onMac?: boolean]>([
  [{ pvalue: true }, 'showActualPValueInOutput = !TRUE'],
  [{ decimaldigits: '6' }, 'decimalDigitSetting =  6)'],
  [{ decimaldigits: '', maxfactorcount: null }, 'decimalDigitSetting =  4)'],
  [{ factorCreationControl: false, maxfactorcount: '50' }, 'maxFactor = -1)'],
  [{ maxfactorcount: '50' }, 'maxFactor = 50)'],
  [{ outputTableTheme: 'kable_classic' }, 'columHeaderScrollFixed = FALSE'],
  [{ outputTableFont: 'Arial"); q("no' }, String.raw`fontFamily = "Arial\"); q(\"no"`],
  [
    { showLaTex: true, outputTableTheme: 'kable_classic' },
    'tableTheme = "kable_styling", latex_hold_position',
  ],
  [{ disableDyanmicRHelp: true }, '"R_none"'],
  [{}, '"R_none"', true],
])('%o', (changed, written, onMac) => {
  expect(write(changed, onMac)).toContain(written);
});
