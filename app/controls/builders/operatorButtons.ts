/** A button of a builder: its operator, and what tells the user about it. */
export interface OperatorButton {
  value: string;
  hint: string;
  face?: string;
  /** A click inserts the operator; the others are switched on and apply to the variables moved next. */
  inserts?: boolean;
}

const moves = (value: string, purpose: string, face = value, what = 'variables'): OperatorButton => ({
  value,
  face,
  hint: `Click ${face} and move ${what} ${purpose}, to insert generic code double click`,
});
const movesOne = (kind: 'date' | 'string' | 'numeric') => (value: string, purpose: string) =>
  moves(value, purpose, value, `a ${kind} variable that you want`);
const [date, string, numeric] = [movesOne('date'), movesOne('string'), movesOne('numeric')];

export const separates = (value: string): OperatorButton => ({
  value,
  hint: `Click the ${value} symbol then move the variables you want to separate with ${value}. To insert just ${value}, double click it`,
});
export const inserts = (value: string, about = `Click the ${value} symbol to insert it`): OperatorButton => ({
  value,
  hint: about,
  inserts: true,
});
const symbol = (value: string, meaning = '') =>
  inserts(value, `Click to insert the ${value} symbol${meaning}`);

/** The functions of the compute and the conditional builder, tab by tab. */
export const palette: Record<string, OperatorButton[]> = {
  Arithmetic: [
    ...['+', '-', '*', '/'].map(separates),
    moves('^', 'to exponentiate'),
    inserts(
      '%in%',
      'Click %in%  to insert it. %in% is used to check whether a variable contains values e.g. var1 %in% c(1,2)',
    ),
    moves('sqrt', 'to calculate a square root'),
    moves('log', 'to compute a natural logarithm'),
    moves('log10', 'to calculate a log base 10'),
    moves('log2', 'to calculate a log base 2'),
    moves('%%', 'variables to divide and compute the reminder', 'mod'),
    moves('abs', 'to compute an absolute value'),
    moves('exp', 'to compute an exponential'),
  ],
  Logical: [
    symbol('>'),
    symbol('<'),
    symbol('>='),
    { ...symbol('<='), face: '=<' },
    symbol('==', ' (test of equality)'),
    symbol('!=', ' (not equal)'),
    symbol('|', ' (logical or)'),
    symbol('&', ' (logical and)'),
    symbol('%/%', ' (integer division)'),
    {
      value: 'isTRUE',
      hint: 'Click isTRUE to select and move the variable to check for TRUE values. Returns TRUE/FALSE',
    },
    {
      value: 'is.na',
      hint: 'Click is.na to select and move the variable to check for NA values. Returns TRUE/FALSE',
    },
  ],
  Math: [
    moves('round', 'to round'),
    moves('ceiling', 'to compute the ceiling for'),
    moves('floor', 'to compute the floor for'),
    moves('signif', 'to round to specified number of significant digits'),
    moves('gamma', 'to compute a gamma function'),
    moves('lgamma', 'to compute a lgamma function'),
    moves('beta', 'to compute a beta function'),
    moves('lbeta', 'to compute a lbeta function'),
    moves('factorial', 'to compute factorials'),
    moves('pigamma', 'to compute a pigamma function'),
  ],
  'String(1)': [
    moves('toupper', 'to convert to uppercase'),
    moves('tolower', 'to convert to lowercase'),
    moves('Pad', 'to Pad with a character'),
    moves('Trim', 'to remove white space from the left, right or both ends'),
    moves('Length', 'to return the number of characters in the string'),
    moves('Count(matches)', 'to count matches of a pattern/sub-string'),
  ],
  'String(2)': [
    moves('Extract Substring', 'to extract a sub-string (replace starting and ending position by integers)'),
    moves('Concatenate', 'to Concatenate with an optional separator'),
    moves('Replace Pattern', 'to replace a pattern'),
    moves('Replace Pattern(ALL)', 'to replace all patterns'),
    moves('Extract a Number', 'to extract a number from'),
  ],
  Conversion: [
    moves('as.numeric', 'to convert to numeric', 'ToNumeric'),
    moves('ToCharacter', 'to convert to a character'),
    moves('ToFactor', 'to convert to a factor'),
    moves('ToOrdered', 'to convert to an ordered factor'),
    moves('ToLogical', 'to convert to a logical'),
  ],
  Statistical: [
    moves('max', 'to compute the maximum value', 'MAX'),
    moves('min', 'to compute the minimum value', 'MIN'),
    moves('mean', 'to compute the mean value', 'MEAN'),
    moves('median', 'to compute the median value', 'MEDIAN'),
    moves('sd', 'to compute the standard deviation', 'SD'),
    moves('sum', 'to compute the sum', 'SUM'),
    moves('variance', 'to compute the variance', 'VARIANCE'),
  ],
  'Random Numbers': [
    {
      value: 'runif',
      hint: 'Double Click RUNIF and random numbers will be generated from a uniform distribution with min and max',
    },
    moves('sample', 'to generate random samples with/without replacement'),
    {
      value: 'rnorm',
      hint: 'Double click rnorm to generate variables from a normal distribution with a specified mean and standard deviation',
    },
  ],
  'Date(1)': [
    date('Day of Week', 'to extract the day of the week(Monday..) from'),
    date('Day of Month', 'to extract the day of the month(1-31) from'),
    date('Day of Year', 'to extract the day of year(001-366) from'),
    date('Week of Year', 'to extract the week of year(00-53) from'),
    date('Month', 'to extract the Month(January..) from'),
    date('Month(decimal)', 'to extract the Month(01-12) from'),
  ],
  'Date(2)': [
    date('Quarters', 'to extract the Quarters(Q1, Q2..) from'),
    date('Year(XXXX)', 'to extract the Year(1980) from'),
    date('Year(XX)', 'to extract the Year(80) from'),
    date('Hour(00-12)', 'to extract the Hour(00) from'),
    date('Hour(00-23)', 'to extract the Hour from'),
    date('Minutes', 'to extract the minutes from'),
    date('Secs', 'to extract the seconds from'),
  ],
  'Date(3)': [
    string('Date from String', 'to convert to date'),
    date('Date Difference', 'to subtract from another date variable'),
  ],
  'Date(4)': [
    numeric('Numeric to date', 'to convert to date'),
    string('String to date', 'to convert to date'),
  ],
};
