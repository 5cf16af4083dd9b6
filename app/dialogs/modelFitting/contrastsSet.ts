import { defineDialog, labelVar, r, radioButton, rString, srcVariableList } from '../base';
import { factorVariable, showContrasts } from './contrasts';

export const contrastsSet = defineDialog({
  id: 'contrastsSet',
  title: 'Set Contrasts For Factor variables',
  name: 'Set Contrasts',
  icon: 'ti-adjustments',
  splitProcessing: false,

  left: { content_var: srcVariableList({ action: 'copy' }) },
  right: {
    target: factorVariable(),
    label1: labelVar({ label: 'Contrasts', h: 6 }),
    Dummy: radioButton({
      no: 'Contrast',
      label: 'Treatment (dummy) contrasts',
      value: 'contr.treatment',
      state: 'checked',
    }),
    Deviation: radioButton({ no: 'Contrast', label: 'Sum (deviation) contrasts', value: 'contr.sum' }),
    Helmert: radioButton({ no: 'Contrast', label: 'Helmert contrasts', value: 'contr.helmert' }),
    Poly: radioButton({ no: 'Contrast', label: 'Polynomial contrasts', value: 'contr.poly' }),
  },

  code({ target, Contrast }, { dataset }) {
    const factor = `${dataset}$${target}`;
    const refusal = `Some levels of ${target} have no rows. Drop them first: Variables > Factor Levels.`;
    return r`
      {
        # Models would leave the contrasts out, together with such levels
        stopifnot(
          ${rString(refusal)} =
            levels(${factor}) %in% ${factor})
        contrasts(${factor}) <- ${Contrast}(levels(${factor}))
        ${showContrasts(dataset, target)}
      }
    `;
  },

  help: {
    title: 'Set Contrasts',
    r: "help(contrasts, package ='stats')",
    body: `
**Description**

Says how the models that are fitted from now on take in a factor, and with that what its coefficients mean.

**Usage**

    contrasts(people$town) <- contr.sum(levels(people$town))

**Arguments**

- \`contr.treatment\`: compares each level with the first
- \`contr.sum\`: compares each level but the last with the mean of all levels
- \`contr.helmert\`: compares each level with the mean of those before it
- \`contr.poly\`: for levels with an order: is there a straight trend, a bend, and so on

**Package**

stats

**Help**

For more, run \`help(contrasts, package = stats)\`.`,
  },
});
