import { severalModels } from './nestedModels';

export const summarizeNModels = severalModels({
  id: 'summarizeNModels',
  title: 'Summarize N Models',
  icon: 'ti-sum',
  does: 'Summarizes N models.',
});
