import { anyVariable, defineDialog, dstVariableList, quoted, srcVariableList } from '../base';

export const addRemoveResp = defineDialog({
  id: 'addRemoveResp',
  title:
    'Add/Remove Response Variable(s) - first check the list of existing response variables with the DOE -> Inspect Design menu',
  name: 'Add/Remove Response',
  icon: 'ti-playlist-add',
  splitProcessing: false,

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    subsetvars: dstVariableList({
      label: 'Select response variables',
      filter: anyVariable,
      required: true,
    }),
  },

  code: ({ subsetvars }, { dataset }) => `KivoDOEResponseNames(${dataset}) <- c(${quoted(subsetvars)})`,

  help: {
    title: 'Add/Remove Response Variable(s)',
    r: 'help(KivoDOEResponseNames, package = Kivora)',
    body: `
**Description**

Says which variables of the active design are its responses, the results of the experiment. They must be numbers. Responses
that you leave out stay in the dataset, but are responses no more.`,
  },
});
