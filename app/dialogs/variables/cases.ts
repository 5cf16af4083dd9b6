import type { Cases } from '../base/cases';

const pets = `pets <- data.frame(
  pet = factor(c("cat", "dog", "dog", NA, "newt", "dog"), levels = c("cat", "newt", "dog", "crab")),
  town = factor(c("Ulm", "Bonn", "Ulm", "Bonn", "Ulm", "Kiel")),
  age = c(9, 2, 4, NA, 1, 3))`;

const levels = (variable: string, ...names: string[]) =>
  `identical(levels(pets$${variable}), c(${names.map((name) => `"${name}"`).join(', ')}))`;

export const cases: Cases = {
  computeVariable: [
    {
      data: 'plan <- structure(data.frame(a = 1:2, row.names = c("x", "y")), class = c("design", "data.frame"), design.info = "full")',
      values: { newvar: 'text', formula: 'str_pad(row_number(), 2, pad = "0")' },
      makes: { plan: [2, 2] },
      holds: 'plan$text == c("01", "02") && attr(plan, "design.info") == "full" && rownames(plan)[1] == "x"',
    },
    { data: 'mtcars', values: { newvar: 'kpl', formula: 'mgp * 0.425' }, fails: "object 'mgp' not found" },
  ],
  conditionalCompute: [
    {
      data: pets,
      values: {
        newvar: 'age',
        formulaBuilderCondition: 'pet == "dog"',
        formulaBuilderConditionTrue: 'age * 7',
        formulaBuilderConditionFalse: 'NA',
      },
      holds: 'identical(pets$age, c(NA, 14, 28, NA, NA, 21))',
    },
  ],
  conditionalComputePelk: [
    {
      data: pets,
      values: {
        newvar: 'stage',
        swCase: [
          { switch: 'age < 2', case: '"young"' },
          { switch: 'age < 5', case: '"grown"' },
          { else: '"old"' },
        ],
      },
      holds: 'identical(pets$stage, c("old", "grown", "grown", NA, "young", "grown"))',
    },
    { data: pets, values: { newvar: 'none', swCase: [] }, holds: 'all(is.na(pets$none))' },
  ],
  concatenateVariables: [
    {
      data: pets,
      values: { newvar: 'who', concatenate: ['pet', 'age', 'town'], repString: ' "' },
      holds: 'identical(pets$who[3:4], c("dog \\"4 \\"Ulm", "Bonn"))',
    },
  ],
  applyFunctionAcrossRows: [
    {
      data: 'marks <- data.frame(a = c(1, NA), b = c(3, 5), row.names = c("Ann", "Bob"))',
      values: { newvar: 'mean', target: ['a', 'b'], selectctrl: 'mean' },
      holds: 'identical(marks$mean, c(2, 5))',
    },
  ],

  addNewLevels: [
    {
      data: pets,
      values: { target: ['pet', 'town'], newLevels: '"horse, brown","cat"', txt3: 'more' },
      makes: { pets: [6, 5] },
      holds: `${levels('pet_more', 'cat', 'newt', 'dog', 'crab', 'horse, brown')} && ${levels('town_more', 'Bonn', 'Kiel', 'Ulm', 'horse, brown', 'cat')}`,
    },
    { data: pets, values: { target: ['pet'], newLevels: 'bee' }, fails: 'requires another control' },
  ],
  dropUnusedLevels: [
    {
      data: pets,
      values: { target: ['pet'], grp10: 'Overwrite' },
      holds: levels('pet', 'cat', 'newt', 'dog'),
    },
    {
      data: 'pets <- data.frame(pet = factor("cat", c("cat", "newt", "dog", "crab")))',
      values: { target: ['pet'], method: 'FALSE', drop: 'newt,crab,cat', grp10: 'Prefix', txt4: 'few' },
      holds: levels('few_pet', 'cat', 'dog'),
    },
  ],
  labelNAasMissing: [
    {
      data: pets,
      values: { target: ['pet'], newLevels: 'not "known"', grp10: 'Overwrite' },
      holds: 'pets$pet[4] == \'not "known"\'',
    },
  ],
  lumpIntoOther: [
    {
      data: pets,
      values: { target: ['pet'], method: 'specifyNoCategories', category: 1, txt3: 'few' },
      holds: levels('pet_few', 'dog', 'other'),
    },
    {
      data: 'pets <- data.frame(pet = factor(c("cat", "dog", "newt")), many = c(20, 70, 10))',
      values: {
        target: ['pet'],
        other: 'the rest',
        method: 'specifyProportion',
        proportion: 0.5,
        varweights: 'many',
        grp10: 'Overwrite',
      },
      holds: levels('pet', 'dog', 'the rest'),
    },
  ],
  specifyLevelsToKeepOrReplace: [
    {
      data: pets,
      values: { target: ['pet'], other: 'wild', keep: 'cat, dog', grp10: 'Overwrite' },
      holds: levels('pet', 'cat', 'dog', 'wild'),
    },
    {
      data: pets,
      values: { target: ['pet'], other: 'tame', method: 'dropOption', drop: 'cat,dog', txt3: 'b' },
      holds: levels('pet_b', 'newt', 'crab', 'tame'),
    },
  ],
  reorderByCount: [
    {
      data: pets,
      values: { target: ['town'], ordered: true, specifyOrder: 'Ascending', grp10: 'Overwrite' },
      holds: `${levels('town', 'Kiel', 'Bonn', 'Ulm')} && is.ordered(pets$town)`,
    },
  ],
  reorderByOccurance: [
    {
      data: pets,
      values: { target: ['town', 'pet'], txt3: 'b' },
      holds: `${levels('town_b', 'Ulm', 'Bonn', 'Kiel')} && ${levels('pet_b', 'cat', 'dog', 'newt', 'crab')}`,
    },
  ],
  byAnotherVariable: [
    {
      data: pets,
      values: { target: 'town', variableToOrderBy: 'age', function: 'max', grp10: 'Overwrite' },
      holds: levels('town', 'Ulm', 'Kiel', 'Bonn'),
    },
  ],
};
