/** Merge Datasets: a list of datasets to choose from, a group of radio buttons and a panel of options. */
class MergeDatasets extends baseModal {
  constructor() {
    const config = {
      id: 'sample5',
      label: 'Merge Datasets',
      modalType: 'two',
      splitProcessing: false,
      RCode: `
require(dplyr)
by.var <- {{selected.by | string}}
byDiffNames.var <- {{selected.byDiffNames | string}}
by.text <- ifelse(by.var != "", by.var, ifelse(byDiffNames.var != "", byDiffNames.var, "NULL"))
{{selected.out | safe}} <- eval(parse(text = paste("{{selected.mergetype | safe}}", "(", {{selected.in1 | safe}}, ",", {{selected.in2 | safe}}, ",", "by = c(", by.text, "),", "suffix = ", {{selected.suffix | string}}, ")")))
cat("Warnings regarding differing attributes between merging variables can be safely ignored.")
KivoLoadRefreshDataframe("{{selected.out | safe}}")`,
    };

    const dataset = (no, label) =>
      new dstVariable(config, {
        no,
        label,
        filter: 'Dataset',
        required: true,
        extraction: 'UseComma|Enclosed',
      });
    const join = (increment, label, state = '') =>
      new radioButton(config, {
        no: 'mergetype',
        increment,
        value: increment.replace('join', '_join'),
        label,
        state,
        extraction: 'ValueAsIs',
      });
    const text = (no, label, options = {}) =>
      new input(config, {
        no,
        label,
        type: 'character',
        allow_spaces: true,
        extraction: 'TextAsIs',
        ...options,
      });

    const objects = {
      dataset_var: { el: new srcDataSetList(config, { action: 'move' }) },
      out: {
        el: text('out', 'Enter the name of the merged dataset', { required: true, allow_spaces: false }),
      },
      in1: { el: dataset('in1', 'Select the 1st dataset') },
      in2: { el: dataset('in2', 'Select the 2nd dataset') },
      label1: { el: new labelVar(config, { label: 'Merge Options', h: 5 }) },
      leftjoin: { el: join('leftjoin', 'Left Join (Keep only rows in first dataset)', 'checked') },
      rightjoin: { el: join('rightjoin', 'Right Join (Keep only rows in second dataset)') },
      innerjoin: { el: join('innerjoin', 'Inner Join (Keep rows common to both datasets)') },
      fulljoin: { el: join('fulljoin', 'Full Join (Keep all rows in either dataset)') },
      label2: {
        el: new labelVar(config, {
          label: 'Override the merge being performed on all common column names',
          h: 6,
        }),
      },
      by: {
        el: text(
          'by',
          "To merge on a subset of the common column names, enter them in single quotes, separated by a comma, e.g. 'country','region'",
        ),
      },
      label3: {
        el: new labelVar(config, {
          label: 'If columns names on which the merge is done are different in each dataset',
          h: 6,
        }),
      },
      byDiffNames: {
        el: text(
          'byDiffNames',
          "Enter the matching column names separated by a comma, e.g, 'C'='D', 'B'='A'. Please use single quotes (  '  ) here.",
        ),
      },
      label4: {
        el: new labelVar(config, { label: 'If there are common column names in both data sets', h: 6 }),
      },
      suffix: {
        el: text(
          'suffix',
          'By default, .x and .y will be used as suffixes for common variables. If you want to change them, enter them here separated by a comma, e.g. 1,2. Note that any . will be replaced by a _ in the output data set',
          { value: '.x,.y', extraction: 'CreateArray' },
        ),
      },
    };

    const { label2, by, label3, byDiffNames, label4, suffix } = objects;
    const advOptions = new optionsVar(config, {
      no: 'advOptions',
      name: 'Advanced Options',
      content: [label2.el, by.el, label3.el, byDiffNames.el, label4.el, suffix.el],
    });

    const shown = ['out', 'in1', 'in2', 'label1', 'leftjoin', 'rightjoin', 'innerjoin', 'fulljoin'];
    const content = {
      left: [objects.dataset_var.el.content],
      right: shown.map((key) => objects[key].el.content),
      bottom: [advOptions.content],
      sizeleft: 3,
      sizeright: 9,
      nav: { name: 'Merge', icon: 'ti-git-merge', modal: config.id },
    };

    super(config, objects, content);

    this.help = {
      title: 'Merge Datasets',
      r_help: 'help(join, package=dplyr)',
      body: `
<b>Description</b><br>
Joins two datasets side by side, by the columns that they share.<br>
<b>Usage</b><br>
<code>left_join(x, y, by = NULL, suffix = c(".x", ".y"))</code><br>
<b>Arguments</b>
<ul>
<li>x, y: the two datasets</li>
<li>by: the columns to join by; all common columns unless given</li>
<li>suffix: tells apart other columns that bear the same name</li>
</ul>
<b>Value</b><br>
The merged dataset.<br>
<b>Package</b><br>
dplyr<br>
<b>Help</b><br>
<code>help(join, package = dplyr)</code>`,
    };
  }
}

export const item = new MergeDatasets().render();
