import { defineDialog, labelVar, rString } from '../base';
import { version } from './addresses';

const program = `Kivora Statistics Version ${version}`;

export const helpAbout = defineDialog({
  id: 'helpAbout',
  title: 'About Kivora Statistics',
  name: 'About',
  icon: 'ti-info-circle',

  page: {
    label: labelVar({
      label: program,
      fill: `paste0(${rString(`${program}, R package version `)}, packageVersion("Kivora"))`,
    }),
  },
});
