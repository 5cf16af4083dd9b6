/**
 * A first dialog to start from. Copy this file, give the class, `id` and the texts your own, and upload it in
 * the Dialog Marketplace. The classes that it uses are there when the file is loaded; nothing is imported.
 */
class SampleDialog1 extends baseModal {
  constructor() {
    const config = {
      // Names the dialog; no other dialog may have the same id, and it holds no underscore.
      id: 'sampleDialog1',
      // The title, at the top of the dialog and above its results.
      label: 'Enter the dialog title here',
      // "one" or "two" columns.
      modalType: 'two',
      // `false`: runs once on the whole dataset although a split is set.
      splitProcessing: false,
      // The R code that the run button sends, with the values of the controls in it.
      RCode: `
paste(c({{selected.independent | safe}}))
print("{{selected.inputControl | safe}}")`,
    };

    // Every control that the dialog shows, in the order in which they are checked.
    const objects = {
      // The variables of the active dataset. "move" takes them out of this list, "copy" leaves them there.
      content_var: { el: new srcVariableList(config, { action: 'move' }) },
      // A box for text. The R code finds it under its `no`.
      inputControl: {
        el: new input(config, {
          no: 'inputControl',
          label: 'Enter a label for the textbox',
          required: true,
          type: 'character',
          ml: 3,
          extraction: 'TextAsIs',
          value: 'Test 123',
        }),
      },
      // A list that takes variables; `filter` says of which kinds.
      independent: {
        el: new dstVariableList(config, {
          no: 'independent',
          label: 'Enter a label for the destination variable list',
          required: true,
          filter: 'String|Numeric|Logical|Ordinal|Nominal|Scale',
          extraction: 'NoPrefix|UseComma|Enclosed',
        }),
      },
    };

    // Which controls stand where, from top to bottom, and how the ribbon shows the dialog.
    const content = {
      left: [objects.content_var.el.content],
      right: [objects.independent.el.content, objects.inputControl.el.content],
      nav: { name: 'Sample1', icon: 'ti-file-text', modal: config.id },
    };

    super(config, objects, content);

    // What the question mark shows, in simple markup.
    this.help = {
      title: 'Enter a title here',
      // The R button opens the help of the dialog's main R function.
      r_help: 'help(glm, package=stats)',
      body: `
<b>Description</b><br>
Fits a binary logistic regression: how the odds of an outcome depend on other variables.<br>
<b>Usage</b><br>
<code>glm(outcome ~ age + dose, family = binomial(link = "logit"), data = patients)</code><br>
<b>Arguments</b>
<ul>
<li>formula: the outcome, a tilde and the variables that explain it</li>
<li>family: binomial for an outcome with two values</li>
<li>data: the dataset</li>
</ul>
<b>Package</b><br>
stats<br>
<b>Help</b><br>
<code>help(glm, package = stats)</code><br>
<b>References</b><br>
Name here what readers can learn more from.<br>
<b>Other</b><br>
Anything else that helps, such as what the results mean.`,
    };
  }
}

export const item = new SampleDialog1().render();
