import { defineDialog, r, rString } from '../base';
import { callOf, type Distribution, helpOn, parameterInputs, type Typed, titled } from './distribution';

/** Lists the probabilities of a discrete distribution's values; `values` is the R text of their range. */
export const pointProbabilities = (distribution: Distribution, values: (typed: Typed) => string) =>
  defineDialog({
    id: `${distribution.id}Probabilities`,
    ...titled(distribution, `${distribution.name} Probabilities`),

    page: parameterInputs(distribution),

    code: (typed) => r`
      local({
        x <- ${values(typed)}
        data.frame(Probability = ${callOf(distribution, 'd', 'x', typed)}, row.names = x) %>%
          KivoFormat(singleTableOutputHeader = ${rString(`Results of ${distribution.name} Probabilities`)})
      })
    `,

    help: helpOn(distribution, 'd', `Lists how probable each value of this distribution is.`),
  });
