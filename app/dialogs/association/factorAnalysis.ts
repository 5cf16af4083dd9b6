import {
  CannotRun,
  checkbox,
  defineDialog,
  dstVariableList,
  input,
  inputSpinner,
  labelVar,
  numeric,
  quoted,
  r,
  radioButton,
  rCall,
  rString,
  srcVariableList,
  ticked,
  when,
} from '../base';

const rotation = (label: string, value: string) => radioButton({ no: 'grpBox2', label, value });

export const factorAnalysis = defineDialog({
  id: 'factorAnalysis',
  title: 'Factor Analysis',
  name: 'Factor',
  icon: 'ti-affiliate',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: { destination: dstVariableList({ label: 'Select variables', filter: numeric, required: true }) },
  bottom: {
    label1: labelVar({ label: 'Factor extraction', h: 5 }),
    auto: radioButton({
      no: 'factorextraction',
      label: 'Automatically extract factors',
      value: 'TRUE',
      state: 'checked',
    }),
    specify: radioButton({
      no: 'factorextraction',
      label: 'Specify number of factors to extract',
      value: 'FALSE',
      dependant_objects: ['noOfFactors'],
    }),
    noOfFactors: inputSpinner({
      label: 'Enter the number of factors to extract',
      min: 0,
      max: 9999999,
      whole: true,
      value: 0,
    }),
    screeplot: checkbox({ label: 'Screeplot' }),
    label2: labelVar({ label: 'Factor Scores', h: 5 }),
    saveScores: checkbox({
      label: 'Save factor scores to the dataset',
      dependant_objects: ['scores', 'varForScores'],
    }),
    Bartlett: radioButton({
      no: 'scores',
      label: "Bartlett's method, enter a variable name prefix",
      value: 'Bartlett',
      state: 'checked',
    }),
    regression: radioButton({
      no: 'scores',
      label: 'Regression method, enter a variable name prefix',
      value: 'regression',
    }),
    varForScores: input({ label: 'Enter variable name prefix for scores:', type: 'character' }),
    label3: labelVar({ label: 'Rotation Options', h: 5 }),
    none: radioButton({ no: 'grpBox2', label: 'None', value: 'none', state: 'checked' }),
    varimax: rotation('Varimax', 'varimax'),
    promax: rotation('Promax', 'promax'),
    bentlerQ: rotation('BentlerQ', 'bentlerQ'),
    quartimax: rotation('Quartimax', 'quartimax'),
    oblimin: rotation('Oblimin', 'oblimin'),
    geominQ: rotation('GeominQ', 'geominQ'),
    geominT: rotation('GeominT', 'geominT'),
    simplimax: rotation('Simplimax', 'simplimax'),
  },

  code(
    { destination, factorextraction, noOfFactors, screeplot, saveScores, scores, varForScores, grpBox2 },
    { dataset },
  ) {
    const automatic = factorextraction === 'TRUE';
    if (!automatic && Number(noOfFactors) === 0)
      throw new CannotRun(
        'Factor Analysis',
        'The number of factors you need to extract needs to be greater than 0',
      );
    const how = {
      vars: `c(${quoted(destination)})`,
      autoextraction: automatic,
      factors: automatic ? '' : noOfFactors,
      ...ticked({ screeplot }),
      rotation: rString(grpBox2),
      ...ticked({ saveScores }),
      ...(saveScores && { scores: rString(scores), prefixForScores: rString(varForScores) }),
      dataset: rString(dataset),
    };
    return r`
      ${when(!['none', 'varimax', 'promax'].includes(grpBox2), 'require(GPArotation)')}
      KivoFARes <- ${rCall('KivoFactorAnalysis', how)}
      KivoFormat(KivoFARes)
      ${when(saveScores, `KivoLoadRefresh(${rString(dataset)})`)}
    `;
  },

  help: {
    r: 'help(factanal, package=stats)',
    body: `
**Description**

Looks for a few factors that nobody measured but that explain why many variables go together, as when several test results
depend on one talent.

**Usage**

    KivoFactorAnalysis(
      vars = c("reading", "writing", "sums", "shapes"), autoextraction = FALSE, factors = 1, rotation = "varimax",
      dataset = "pupils")

**Arguments**

- \`vars\`, \`dataset\`: the variables and the name of their dataset
- \`autoextraction\`: finds the number of factors: each must explain more than a single variable does
- \`factors\`: the number of factors, where you choose it
- \`screeplot\`: draws how much each further factor explains; behind the bend, they explain little
- \`rotation\`: turns the factors so that each variable belongs to one of them as clearly as can be. "varimax", "quartimax"
  and "geominT" keep the factors independent; "promax", "oblimin", "bentlerQ", "geominQ" and "simplimax" let them correlate
- \`saveScores\`, \`scores\`, \`prefixForScores\`: adds the factors' values of each row to the dataset, found by "Bartlett" or
  "regression", under names that begin with the prefix

**Value**

The loadings, which tell how closely each variable follows each factor; what is left of each variable (uniqueness); how much
of the variance the factors explain; and a test of whether they are enough. The result stays in the R session as
\`KivoFARes\`.

**Package**

Kivora, stats, GPArotation

**Help**

For more, run \`help(factanal, package = stats)\`.`,
  },
});
