import { defineDialog, modelName, notesForScoring, r, rCall, srcVariableList } from '../base';
import { showTable } from '../base/results';
import { dependentVariable, independentVariables } from './variables';

export const naiveBayes = defineDialog({
  id: 'naiveBayes',
  title: 'Naive Bayes',
  name: 'Naive Bayes',
  icon: 'ti-percentage',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    modelname: modelName('NaiveBayesModel1'),
    dependentvar: dependentVariable('Ordinal|Nominal'),
    independentvars: independentVariables('Numeric|Logical|Ordinal|Nominal|Scale'),
  },

  code: ({ modelname: model, dependentvar: dependent, independentvars }, { dataset }) => r`
    require(e1071)

    # Fit the model to the levels that occur. If that fails, no earlier model shall pass for it.
    ${model} <- NULL
    ${model} <- ${rCall('naiveBayes', `${dependent} ~ ${independentvars.join(' + ')}`, {
      data: `droplevels(${dataset})`,
      'na.action': 'na.omit',
    })}

    # How each predictor is distributed within the classes
    local({
      for (predictor in names(${model}$tables)) {
        table <- ${model}$tables[[predictor]]
        if (${model}$isnumeric[[predictor]]) colnames(table) <- c("Mean", "Std.Dev")
        else names(dimnames(table)) <- c("Grouping", "Probabilities")
        KivoFormat(table, singleTableOutputHeader = predictor)
      }
    })

    # How frequent the classes are
    ${showTable(
      `cbind(Rows = ${model}$apriori, Share = prop.table(${model}$apriori))`,
      `Class distribution of variable ${dependent}`,
    )}

    ${notesForScoring({ model, dataset, dependent, independent: independentvars })}`,

  help: {
    r: "help(naiveBayes, package='e1071')",
    body: `
**Description**

Predicts a class, such as the kind of a flower, from how the independent variables are distributed within each class. It takes them to
be independent of each other within a class, which is naive, but often good enough, also with many variables and few rows.

**Usage**

    naiveBayes(kind ~ length + color, data = flowers, na.action = na.omit)

**Arguments**

- \`formula\`: the class, and behind the \`~\` the variables that it is predicted from
- \`na.action\`: rows with missing values are left out

**Results**

- For each predictor that is a number: its mean and standard deviation within each class. It counts as normally distributed
- For each other predictor: how frequent its levels are within each class
- How frequent the classes themselves are, in the rows that the model could use

**Package**

e1071

**Help**

For more, run \`help(naiveBayes, package = e1071)\`.`,
  },
});
