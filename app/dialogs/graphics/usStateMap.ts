import { mapDialog } from './mapDialog';

export const usStateMap = mapDialog({
  id: 'usStateMap',
  title: 'US State Map',
  icon: 'ti-map-2',
  map: 'state',
  regionLabel: 'Variable with US State names:',
  zoomLabel: 'Enter the states to zoom into, for e.g. california,oregon,washington',
  names: 'States go by their names, such as `california`, or by their postal codes: `CA`.',
});
