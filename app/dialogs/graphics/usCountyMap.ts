import { mapDialog } from './mapDialog';

export const usCountyMap = mapDialog({
  id: 'usCountyMap',
  title: 'US County Map',
  icon: 'ti-map-pin',
  map: 'county',
  regionLabel: 'Variable with county names:',
  zoomLabel: 'Enter the states to zoom into, for e.g. california,oregon,washington',
  names:
    'Counties go by their FIPS codes, such as 6037, or by state and county: `california,los angeles`. Alaska and Hawaii are not on this map.',
});
