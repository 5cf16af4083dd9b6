import { linearList } from './linearModel';

export const linearRegression = linearList({
  id: 'linearRegression',
  name: 'Linear, basic',
  icon: 'ti-trending-up',
});
