/** Bars, and the error bars around means. */
import { advancedSlider, radioButton, rCall, when } from '../base';

/** Bars that count cases or, with a variable, show what the function makes of its values. */
export const bars = (variable: string, fun: 'sum' | 'mean', options: Record<string, string>) =>
  rCall('geom_bar', variable ? { stat: '"summary"', fun } : {}, options);

const errorBar = (label: string, value: string, more = {}) =>
  radioButton({ no: 'errorBars', label, value, ...more });

export const errorBarChoice = () => ({
  none: errorBar('No error bars', '', { state: 'checked' }),
  stderr: errorBar('Standard errors', 'mean_se'),
  stddev: errorBar('Standard deviations', 'mean_sdl'),
  ci: errorBar('Confidence intervals', 'mean_cl_normal', { dependant_objects: ['level'] }),
  level: advancedSlider({ label: 'Specify confidence level:', min: 0, max: 1, step: 0.01, value: 0.95 }),
});

/** The layer of error bars, where the groups are. */
export function errorBars({ errorBars, level }: Record<'errorBars' | 'level', string>, position: string) {
  const args: Record<string, string> = {
    // One standard deviation instead of two.
    mean_sdl: 'list(mult = 1)',
    mean_cl_normal: `list(conf.int = ${level})`,
  };
  return when(
    errorBars,
    rCall('geom_errorbar', {
      stat: '"summary"',
      'fun.data': errorBars,
      'fun.args': args[errorBars] ?? '',
      width: 0.1,
      position,
    }),
  );
}
