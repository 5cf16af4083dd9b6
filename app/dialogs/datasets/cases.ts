import type { Cases } from '../base/cases';

export const cases: Cases = {
  reshapeLongToWide: [
    {
      data: 'Orange',
      values: { newdatasetname: 'wide', subsetvars: ['age'], dontReshape: ['circumference'] },
      makes: { wide: [5, 8] },
      holds: 'wide$circumference_118[wide$Tree == 1] == 30',
    },
    { data: 'Orange', values: { subsetvars: ['age'] }, fails: 'requires another control to be populated' },
  ],
};
