/** What the dialogs share that keep a fitted model in the R session. */
import { rString } from '../../shared/rText';
import { quoted, r, when } from './rCode';
import { newDataset } from './shared';

/** The name of the model. It replaces an earlier model without a question, but not an open dataset. */
export const modelName = (value: string, label = 'Enter model name') => newDataset(label, value);

interface FittedModel {
  model: string;
  dataset: string;
  dependent: string;
  /** Needed for models that don't hold their formula. */
  independent?: string[];
}

/** R text that notes on a model what scoring needs to know of its variables. */
export const notesForScoring = ({ model, dataset, dependent, independent }: FittedModel) => r`
  # What scoring needs to know of the model
  attr(${model}, "classDepVar") <- class(${dataset}$${dependent})
  attr(${model}, "depVarSample") <- sample(${dataset}$${dependent}, size = 2, replace = TRUE)
  ${when(
    independent,
    r`
      attr(${model}, "depvar") <- ${rString(dependent)}
      attr(${model}, "indepvar") <- c(${quoted(independent ?? [])})`,
  )}`;
