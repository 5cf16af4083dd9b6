/** Controls that R fills: when the dialog opens, and when something is chosen in another control. */
class CanExecuteDemo extends baseModal {
  constructor() {
    const config = {
      id: 'canExecuteDemo',
      label: 'Demo of Different Combinations of canExecute',
      modalType: 'two',
      RCode: `
cat("{{selected.sel1 | safe}}")
cat("{{selected.sel2 | safe}}")
cat("{{selected.combone | safe}}")`,
      // From a control's `no` to the R expression whose value fills it.
      pre_start_r: JSON.stringify({
        combone: 'c(1:5)',
        sel2: 'c()',
        label1: 'paste("This text comes from R,", "on two lines.", sep = "\\n")',
      }),
    };

    const extraction = 'NoPrefix|UseComma';
    const file = (no, type) =>
      new fileOpenControl(config, { no, label: 'File Open Control', type, extraction: 'TextAsIs' });
    const objects = {
      content_var: { el: new srcVariableList(config, { action: 'move' }) },
      dataset_var: { el: new srcDataSetList(config, { action: 'move' }) },
      label1: { el: new preVar(config, { no: 'label1', label: '', h: 6 }) },
      fileOpen: { el: file('openFile') },
      folderOpen: { el: file('openFolder', 'folder') },
      combone: { el: new comboBox(config, { no: 'combone', label: 'test', multiple: true, extraction }) },
      swCase: {
        el: new switchCase(config, { no: 'swCase', label: 'Switch Case Control', extraction: 'TextAsIs' }),
      },
      sel1: {
        el: new selectVar(config, {
          no: 'sel1',
          label: 'simple select',
          options: ['one', 'two', 'three', 'four'],
          default: 'two',
          extraction,
        }),
      },
      sel2: {
        el: new selectVar(config, {
          no: 'sel2',
          label: 'simple select2',
          // Each choice fills the first list.
          onselect_r: { sel1: 'rep({{value | string}}, 3)' },
          extraction,
        }),
      },
    };

    const { content_var, dataset_var, label1, fileOpen, folderOpen, combone, swCase, sel1, sel2 } = objects;
    const content = {
      head: [label1.el.content, fileOpen.el.content, folderOpen.el.content],
      left: [content_var.el.content, dataset_var.el.content],
      right: [sel1.el.content, sel2.el.content, combone.el.content, swCase.el.content],
      bottom: [],
      sizeleft: 3,
      sizeright: 9,
      nav: {
        name: 'CanExecute Demo',
        icon: 'ti-chart-bar',
        onclick: `r_before_modal("${config.id}")`,
        modal_id: config.id,
      },
    };

    super(config, objects, content);

    this.help = {
      title: 'Mixed Models Help',
      r_help: 'help(lmer, package=lme4)',
      body: `
<b>Random effects</b>
<table>
<tr><th>Term</th><th>Meaning</th></tr>
<tr><td><code>(1 | g)</code></td><td>an intercept for each group</td></tr>
<tr><td><code>(x | g)</code></td><td>an intercept and a slope for each group, correlated</td></tr>
<tr><td><code>(x || g)</code></td><td>an intercept and a slope for each group, uncorrelated</td></tr>
</table>
<b>Plots</b><br>
Residuals against fitted values show whether the spread is even; the quantile plot shows whether the residuals are
normal.<br>
<b>Tests</b><br>
<code>anova(model)</code> tests the fixed effects; comparing two models tests what one has more than the other.<br>
<b>Fitting</b><br>
<code>lmer(outcome ~ dose + (1 | patient), data = trial)</code>`,
    };
  }
}

export const item = new CanExecuteDemo().render();
