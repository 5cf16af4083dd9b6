/** The user's settings with their defaults. A number comes back from its field as a text of digits. */
export const DefaultAppConfigurations = {
  hideRDataWarning: true,
  scinotation: true,
  decimaldigits: 4,
  pvalue: false,
  dropasterisk: false,
  maxtblperanalysis: 99,
  maxrowsperouttbl: 2000,
  maxcolsperouttbl: 99,
  hideOutputSaveWarning: false,
  outputTableTheme: 'kable_styling',
  outputTableFont: 'PT Sans',
  outputTableFontSize: 12,
  showInlineSyntax: false,
  tnsadminpath: '',
  useSysTnsAdmin: true,
  useLocalFile: false,
  debugRCode: false,
  disableGA: false,
  uitheme: 'default-theme',
  showLaTex: false,
  appencoding: 'utf8',
  disableDyanmicRHelp: false,
  applicflag: false,
  usrtrkAkwFlg: true,
  factorCreationControl: true,
  maxfactorcount: 30,
  outputTableLaTexColSpace: 4,
};

/** Plots: the theme call and text of charts, and the size of every picture. */
export const DefaultTheme = {
  thFontFamily: 'sans',
  thFontFace: 'plain',
  lblFontSize: 12,
  lblFontColor: '#000000',
  horizontalAdj: 0.5,
  verticalAdj: 0.5,
  plotTheme: 'theme_grey()',
  plotWidth: 1000,
  plotHeight: 600,
};

type Stored<Defaults> = {
  [Key in keyof Defaults]: Defaults[Key] extends boolean
    ? boolean
    : Defaults[Key] extends number
      ? number | string
      : string;
};

export type Settings = Stored<typeof DefaultAppConfigurations>;
export type PlotTheme = Stored<typeof DefaultTheme>;
