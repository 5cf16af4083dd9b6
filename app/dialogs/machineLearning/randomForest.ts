import {
  checkbox,
  defineDialog,
  input,
  isScale,
  layered,
  modelName,
  notesForScoring,
  optionsVar,
  r,
  rCall,
  rString,
  srcVariableList,
  when,
} from '../base';
import { sameDraws, showTable, steps } from '../base/results';
import { count, forestVariables, learnFrom, triedAtEachSplit } from './forests';

export const randomForest = defineDialog({
  id: 'randomForest',
  title: 'Random Forest',
  name: 'Random Forest',
  icon: 'ti-trees',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    modelname: modelName('KivoRandomForestModel1'),
    ...forestVariables(),
    ntree: count('No. of trees', 500),
    mtry: triedAtEachSplit(),
  },
  bottom: {
    options1: optionsVar({
      content: {
        proximity: checkbox({ label: 'Proximity:', required: true, dependant_objects: ['newds'] }),
        newds: input({
          label: 'Specify dataset name to store proximity:',
          type: 'character',
          overwrite: 'dataset',
        }),
        predictor: checkbox({
          label: 'Save predicted values:',
          required: true,
          dependant_objects: ['newcolname'],
        }),
        newcolname: input({
          label: 'Specify new column name for predicted values:',
          type: 'character',
          overwrite: 'variable',
        }),
      },
    }),
  },

  code(chosen, { dataset, columns, plotTheme }) {
    const { modelname: model, dependentvar: dependent, independentvars: independent, newds } = chosen;
    const fit = rCall('randomForest', {
      ...learnFrom(dataset, chosen, columns),
      ntree: chosen.ntree,
      mtry: chosen.mtry,
      proximity: when(
        chosen.proximity,
        `nrow(${dataset}) <= 10000 || stop("More than 10,000 rows are too many to compare all with each other.")`,
      ),
      importance: true,
    });
    return steps({
      '': ['require(randomForest)', ...(chosen.proximity ? ['require(ggplot2)'] : []), '', sameDraws],
      'Grow the forest. If that fails, no earlier model shall pass for it.': [
        `${model} <- NULL`,
        `${model} <- ${fit}`,
      ],
      'How good it is, and which variables matter': [
        showTable(`KivoPrintRandomForest(${model})`),
        showTable(
          `${model}$importance`,
          'Variable Importance Table',
          when(
            isScale(dependent, columns),
            rString(
              'No percentage: %IncMSE is by how much the mean squared error grows once the values of a variable are mixed up.',
            ),
          ),
        ),
      ],
      'Which rows are alike: the share of trees in which they share a leaf': chosen.proximity
        ? [
            r`
              ${newds} <- data.frame(${model}$proximity)
              KivoLoadRefresh(${rString(newds)})
              ${when(
                dependent,
                layered(
                  `data.frame(cmdscale(1 - ${model}$proximity), ${dependent} = ${dataset}$${dependent}) %>%\nggplot(aes(X1, X2, color = ${dependent}))`,
                  'geom_point()',
                  'labs(x = "Dim 1", y = "Dim 2", title = "Multi-dimensional Scaling Plot of Proximity matrix")',
                  plotTheme,
                ),
              )}`,
          ]
        : [],
      'What the trees predict that have not seen the row': chosen.predictor
        ? [`${dataset}$${chosen.newcolname} <- ${model}$predicted`, `KivoLoadRefresh(${rString(dataset)})`]
        : [],
    }).concat(`\n\n${notesForScoring({ model, dataset, dependent, independent })}`);
  },

  help: {
    r: "help(randomForest,package='randomForest')",
    body: `
**Description**

Grows many decision trees, each on other rows and variables drawn at random, and lets them vote. A forest predicts better than a single
tree, but cannot be read like one. A dependent variable with levels, texts or logical values is classified; numbers are predicted.

**Usage**

    randomForest(x, y, ntree = 500, mtry, importance = TRUE, proximity = TRUE)

**Arguments**

- \`x\`, \`y\`: the independent variables and the dependent one, without missing values
- \`ntree\`: the number of trees
- \`mtry\`: how many variables are tried at each split; by default the square root of their number, for regression a third of it
- \`proximity\`: compares the rows with each other, which takes long with many rows

**Results**

- The out-of-bag error: how often the forest errs about rows, asking only the trees that have not seen them. Therefore it is an honest
  one. The confusion matrix shows which levels are mistaken for which
- The variable importance: by how much the predictions get worse when the values of a variable are mixed up, and how much it has done for
  the splits
- The proximity of two rows is the share of trees that send them to the same leaf. The plot shows rows that are alike close together
- The predicted values are those of the trees that have not seen the row

**Package**

randomForest, Kivora

**Help**

For more, run \`help(randomForest, package = randomForest)\`.`,
  },
});
