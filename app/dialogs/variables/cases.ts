import type { Cases } from '../base/cases';

export const cases: Cases = {
  computeVariable: [
    { data: 'mtcars', values: { newvar: 'kpl', formula: 'mpg * 0.425' }, makes: { mtcars: [32, 12] } },
    { data: 'mtcars', values: { newvar: 'kpl', formula: 'mgp * 0.425' }, shows: "object 'mgp' not found" },
  ],
};
