import {
  checkbox,
  defineDialog,
  dstVariable,
  input,
  labelVar,
  numeric,
  r,
  radioButton,
  rCall,
  rString,
  srcVariableList,
} from '../base';

const number = () => input({ label: 'Enter a value', type: 'numeric', placeholder: '0', allow_spaces: true });

export const stemAndLeaf = defineDialog({
  id: 'stemAndLeaf',
  title: 'Stem and Leaf Plot',
  name: 'Stem and Leaf',
  icon: 'ti-leaf',

  left: { content_var: srcVariableList() },
  right: {
    Destination: dstVariable({ label: 'Select variable to plot', filter: numeric, required: true }),
    label1: labelVar({ label: 'Leaf digits' }),
    Automatic: radioButton({ no: 'outliers', label: 'Automatic', value: 'y', state: 'checked' }),
    EnterValue: radioButton({
      no: 'outliers',
      label: 'Specify value',
      value: 'none',
      dependant_objects: ['Value'],
    }),
    Value: number(),
    label2: labelVar({ label: 'Parts per stem' }),
    StemAutomatic: radioButton({ no: 'ps', label: 'Automatic', value: 'TRUE', state: 'checked' }),
    SpecifyStemValue: radioButton({
      no: 'ps',
      label: 'Specify value',
      value: '',
      dependant_objects: ['StemValue'],
    }),
    StemValue: number(),
    label3: labelVar({ label: 'Style of divided stems' }),
    Tukey: radioButton({ no: 'Style', label: 'Tukey', value: 'Tukey', state: 'checked' }),
    Repeated: radioButton({ no: 'Style', label: 'Repeated stem digits', value: 'bare' }),
    label4: labelVar({ label: 'Options' }),
    Trim: checkbox({ label: 'Trim outliers' }),
    Depths: checkbox({ label: 'Show depths' }),
    NegativeLeaves: checkbox({ label: 'Reverse negative leaves' }),
  },

  code: ({ Destination, Value, StemValue, Style, Trim, Depths, NegativeLeaves }, { dataset }) => r`
    require(aplpack)
    ${rCall('stem.leaf', `KivoFewerValues(${dataset}$${Destination})`, {
      unit: Value,
      m: StemValue,
      style: rString(Style),
      'trim.outliers': Trim,
      depths: Depths,
      'reverse.negative.leaves': NegativeLeaves,
    })}
  `,

  help: {
    r: 'help(stem.leaf, package=aplpack)',
    body: `
**Description**

Shows the distribution of a small set of numbers and keeps the numbers readable. Each value is cut in two: its
leading digits are the stem, the next digit is the leaf. The stems stand below each other, each with its
leaves in order, so that the lengths of the rows make a histogram.

**Usage**

    stem.leaf(data, unit, m, style = c("Tukey", "bare"), trim.outliers = TRUE, depths = TRUE,
              reverse.negative.leaves = TRUE, na.rm = FALSE)

**Arguments**

- \`data\`: the numbers
- \`unit\`: what a leaf of 1 stands for, a power of ten such as 0.1
- \`m\`: into how many parts a stem is divided: 1, 2, 5 or 10
- \`style\`: marks the parts of a stem in the way of Tukey, or repeats its digits
- \`trim.outliers\`: whether outliers stand apart, above and below
- \`depths\`: shows in front of each row how many values there are up to the nearer end
- \`reverse.negative.leaves\`: whether the leaves of negative numbers run backwards, so that the order goes on

**Package**

aplpack

**Help**

For more, run \`help(stem.leaf, package=aplpack)\`.`,
  },
});
