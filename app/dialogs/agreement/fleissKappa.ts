import { checkbox, columnsOf, defineDialog, quoted, r, rCall, srcVariableList } from '../base';
import { steps } from '../base/results';
import { fleissHelp } from './fleiss';
import { confidenceLevel, raters } from './raters';

export const fleissKappa = defineDialog({
  id: 'fleissKappa',
  title: "Fleiss' Kappa",
  name: "Fleiss' Kappa",
  icon: 'ti-users',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    ratervars: raters(),
    cilevel: confidenceLevel,
    freqlistchkbox: checkbox({ label: 'Cross-tabulate Rater Variables' }),
  },

  code({ ratervars, cilevel, freqlistchkbox }, { dataset }) {
    const ratings = columnsOf(dataset, ratervars);
    return steps({
      '': [
        r`
          data.frame(Rater.Variables = c(${quoted(ratervars)})) %>%
            KivoFormat(singleTableOutputHeader = "Rater Variables")`,
      ],
      'Only cases that all have rated': [
        r`
          ${rCall('KivoFleissKappa', `na.omit(${ratings})`, { conflev: cilevel })}$est %>%
            KivoFormat(singleTableOutputHeader = "Fleiss' Kappa")`,
      ],
      'How often did each combination of ratings occur?': freqlistchkbox
        ? [
            r`
              table(${ratings}, useNA = "ifany") %>%
                arsenal::freqlist(na.options = "showexclude") %>%
                as.data.frame() %>%
                KivoFormat(singleTableOutputHeader = "Cross-tabulation of Rater Variables")`,
          ]
        : [],
    });
  },

  help: { r: 'help(KivoFleissKappa, package = Kivora)', body: fleissHelp },
});
