import { severalModels } from './nestedModels';

export const compareNModels = severalModels({
  id: 'compareNModels',
  title: 'Compare N Models',
  icon: 'ti-layout-columns',
  does: 'Compares N models.',
});
