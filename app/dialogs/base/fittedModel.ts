/** What the dialogs share that keep a fitted model in the R session. */
import { rString } from '../../shared/rText';
import { comboBox, selectVar } from './controls';
import { quoted, r, rCall, when } from './rCode';
import { newDataset } from './shared';

/** The name of the model. It replaces an earlier model without a question, but not an open dataset. */
export const modelName = (value: string, label = 'Enter model name') => newDataset(label, value);

/** R text for some variables of a dataset. */
export const columnsOf = (dataset: string, names: string[]) => `${dataset}[c(${quoted(names)})]`;

interface FittedModel {
  model: string;
  dataset: string;
  dependent: string | string[];
  /** Needed for models that don't hold their formula. */
  independent?: string[];
}

/** R text that notes on a model what scoring needs to know of its variables. */
export function notesForScoring({ model, dataset, dependent, independent = [] }: FittedModel) {
  const [outcome = '', ...others] = [dependent].flat();
  return r`
    # What scoring needs to know of the model
    ${when(
      !others.length,
      r`
        attr(${model}, "classDepVar") <- class(${dataset}$${outcome})
        attr(${model}, "depVarSample") <- sample(${dataset}$${outcome}, size = 2, replace = TRUE)`,
    )}
    ${when(
      independent.length,
      r`
        attr(${model}, "depvar") <- ${others.length ? `c(${quoted([outcome, ...others])})` : rString(outcome)}
        attr(${model}, "indepvar") <- c(${quoted(independent)})`,
    )}`;
}

interface ModelSelector<Several> {
  label?: string;
  /** The R classes of the models that are offered. */
  classes: string[];
  /** `false`: leaves out tuned models, which otherwise count by their final model. */
  tuned?: false;
  multiple?: Several;
}

/** The models of the session. */
export const modelSelector = <Several extends boolean = false>({
  label = 'Select a model',
  classes,
  tuned,
  multiple,
}: ModelSelector<Several>) =>
  comboBox<Several>({
    label,
    multiple,
    required: true,
    fill: rCall('KivoGetAvailableModels', `c(${quoted(classes)})`, { returnClassTrain: tuned ?? '' }),
  });

/** Narrows the models that the list `modelSelection` offers; `allModels` fills it at first. */
export const classFilter = () =>
  selectVar({
    label: 'Filter models by class',
    options: [
      'adaboost',
      'All_Models',
      'BinaryTree',
      'blasso',
      'C5.0',
      'earth',
      'gbm',
      'glm',
      'glmnet',
      'knn3',
      'ksvm',
      'lm',
      'lmerModLmerTest',
      'lognet',
      'mlp',
      'multinom',
      'NaiveBayes',
      'naiveBayes',
      'nn',
      'nnet',
      'polr',
      'randomForest',
      'RandomForest',
      'ranger',
      'real_adaboost',
      'rlm',
      'rpart',
      'rq',
      'rsnns',
      'train',
      'xgb.Booster',
    ],
    default: 'All_Models',
    onselect_r: { modelSelection: (chosen) => `KivoGetAvailableModelsCP(${rString(chosen)})` },
  });

export const allModels = 'KivoGetAvailableModelsCP("All_Models")';
