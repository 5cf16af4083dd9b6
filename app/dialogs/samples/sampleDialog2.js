/** A dialog that uses all four areas of the page: a row above, two columns, and a row below. */
class SampleDialog2 extends baseModal {
  constructor() {
    const config = {
      id: 'sampleDialog2',
      label: 'Enter the dialog title here',
      modalType: 'two',
      // Without `splitProcessing` the code runs for each group when the dataset is split.
      RCode: `
paste(c({{selected.independent | safe}}))
print("The contents of the input control: {{selected.inputControl | safe}}")
print("The contents of the 2nd input control: {{selected.inputControl2 | safe}}")`,
    };

    const textBox = (no, value) =>
      new input(config, {
        no,
        label: 'Enter a label for the textbox',
        required: true,
        type: 'character',
        extraction: 'TextAsIs',
        value,
      });
    const objects = {
      content_var: { el: new srcVariableList(config, { action: 'move' }) },
      inputControl: { el: textBox('inputControl', 'Test 123') },
      independent: {
        el: new dstVariableList(config, {
          no: 'independent',
          label: 'Enter a label for the destination variable list',
          required: true,
          filter: 'String|Numeric|Logical|Ordinal|Nominal|Scale',
          extraction: 'NoPrefix|UseComma|Enclosed',
        }),
      },
      inputControl2: { el: textBox('inputControl2', 'Test 456') },
    };

    const content = {
      head: [objects.inputControl.el.content],
      left: [objects.content_var.el.content],
      right: [objects.independent.el.content],
      bottom: [objects.inputControl2.el.content],
      nav: { name: 'Sample2', icon: 'ti-file-description', modal: config.id },
    };

    super(config, objects, content);

    this.help = {
      title: 'Enter a title here',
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

export const item = new SampleDialog2().render();
