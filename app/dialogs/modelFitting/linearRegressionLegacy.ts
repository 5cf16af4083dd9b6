import { linearList } from './linearModel';

export const linearRegressionLegacy = linearList({
  id: 'linearRegressionLegacy',
  name: 'Linear, basic(Legacy)',
  icon: 'ti-history',
});
