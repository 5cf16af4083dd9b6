import type { Help } from '../base/define';

interface ChartHelp {
  r: string;
  /** What the chart shows, when to use it and how to read it. */
  description: string;
  usage: string;
  /** What the layers take, by name. */
  takes: Record<string, string>;
  packages?: string;
}

const forAll = {
  'labs()': 'the title and the labels of the axes',
  'coord_flip()': 'swaps the axes',
  'facet_wrap(), facet_grid()':
    'give each level of a factor a panel of its own; free scales fit each panel to its data',
  'theme_grey()': 'the look, which Theme in the settings changes for all charts',
};

/** The help of a chart dialog: what is its own, and what holds for all of them. */
export const chartHelp = ({ r, description, usage, takes, packages = 'ggplot2' }: ChartHelp): Help => ({
  r,
  body: `
**Description**

${description}

**Usage**

${usage.trim().replace(/^/gm, '    ')}

**Arguments**

${Object.entries({ ...takes, ...forAll })
  .map(([name, text]) => `- \`${name}\`: ${text}`)
  .join('\n')}

**Package**

${packages}

**Help**

For more, run \`${r}\`.`,
});
