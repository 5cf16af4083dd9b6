/** Maps whose regions are colored by a variable. */
import {
  advancedSlider,
  defineDialog,
  dstVariable,
  input,
  numeric,
  quoted,
  rCall,
  rString,
  srcVariableList,
  typedTexts,
  when,
} from '../base';

interface MapDialog {
  id: string;
  title: string;
  icon: string;
  map: 'county' | 'state' | 'world';
  regionLabel: string;
  zoomLabel: string;
  /** How the dataset may name the regions. */
  names: string;
}

const text = (label: string) => input({ label, type: 'character', allow_spaces: true });

export const mapDialog = ({ id, title, icon, map, regionLabel, zoomLabel, names }: MapDialog) =>
  defineDialog({
    id,
    title,
    name: title,
    icon,

    left: { content_var: srcVariableList() },
    right: {
      region: dstVariable({
        label: regionLabel,
        filter: 'String|Numeric|Ordinal|Nominal|Scale',
        required: true,
      }),
      value: dstVariable({ label: 'Variable with values to map:', filter: numeric, required: true }),
      colors: advancedSlider({
        label: 'Enter number of colors',
        min: 1,
        max: 9,
        step: 1,
        whole: true,
        value: 1,
      }),
      zoomByStates: text(zoomLabel),
      title: text('Enter a title'),
      legend: text('Legend:'),
    },

    code({ region, value, colors, zoomByStates, title, legend }, { dataset }) {
      const zoom = typedTexts(zoomByStates);
      return rCall('KivoMap', dataset, {
        region: rString(region),
        value: rString(value),
        map: rString(map),
        zoom: when(zoom.length, `c(${quoted(zoom)})`),
        colors,
        title: when(title, rString(title)),
        legend: when(legend, rString(legend)),
      });
    },

    help: {
      r: 'help(map_data, package=ggplot2)',
      body: `
**Description**

Colors each region of a map by a value of the dataset, the darker the larger. The dataset has one row for each
region; regions without a value stay grey, and names that the map does not know are listed.

${names}

**Usage**

    KivoMap(data, region = "name", value = "value", map = "${map}", colors = 5)

**Arguments**

- \`region\`, \`value\`: the variables with the names of the regions, and with their values
- \`map\`: "county", "state" or "world"
- \`zoom\`: the only ones to show, with commas between
- \`colors\`: with 1, the shades follow the values; more colors stand for groups of equally many regions
- \`title\`, \`legend\`: what stands above the map, and above its colors; by default the name of the variable

**Package**

ggplot2 and maps`,
    },
  });
