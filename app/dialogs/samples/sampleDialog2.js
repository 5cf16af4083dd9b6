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
      body: 'Say here what the dialog does, what each control is for, and which R package does the work.',
    };
  }
}

export const item = new SampleDialog2().render();
