/** Reorder Variables Alphabetically: one column, and a group of radio buttons whose value goes into the code. */
class ReorderVariables extends baseModal {
  constructor() {
    const config = {
      id: 'sample10',
      label: 'Reorder Variables Alphabetically',
      modalType: 'one',
      splitProcessing: false,
      RCode: `
require(dplyr)
{{dataset.name}} <- KivoSortDataset(alphabeticalSort = {{selected.rdgrp | safe}}, data = {{dataset.name}})
KivoLoadRefresh("{{dataset.name}}")`,
    };

    const order = (increment, label, value, state = '') =>
      new radioButton(config, { no: 'rdgrp', increment, label, value, state, extraction: 'ValueAsIs' });
    const objects = {
      A: { el: order('A', 'A-Z', 'TRUE', 'checked') },
      Z: { el: order('Z', 'Z-A', 'FALSE') },
    };

    const content = {
      items: [objects.A.el.content, objects.Z.el.content],
      nav: { name: 'Reorder Variables', icon: 'ti-sort-ascending-letters', modal: config.id },
    };

    super(config, objects, content);

    this.help = {
      title: 'Reorder Variables Alphabetically',
      r_help: 'help(sort)',
      body: `Puts the variables of the dataset in alphabetical order, as dplyr's <code>select</code> over the sorted
column names does: <code>select(data, sort(names(data)))</code>.`,
    };
  }
}

export const item = new ReorderVariables().render();
