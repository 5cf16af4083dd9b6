import { defineDialog } from '../base';
import { centerPlaces, designName, makeDesign, spinner } from './design';

export const addCenterpoint2LevelDesign = defineDialog({
  id: 'addCenterpoint2LevelDesign',
  title:
    'Add centerpoint to a 2-level Design (quantitative) with no prior centerpoint - the selected design is the active design on the dataset UI grid',
  name: 'Add centerpoint 2-level Design (Quantitative)',
  icon: 'ti-focus-centered',
  datasetRequired: false,
  splitProcessing: false,

  page: {
    datasetname: designName('Modified Design name with centerpoints'),
    numOfCenterPts: spinner('Number of center points (if used, must be minimum 2)', 0, 0),
    centerPointDistribution: spinner('Number of positions for center point distribution (must be >1)', 0, 0),
  },

  code({ datasetname, numOfCenterPts, centerPointDistribution }, { dataset }) {
    return makeDesign(datasetname, 'KivoDOECenterPoints', dataset, {
      ncenter: numOfCenterPts,
      distribute: centerPlaces(numOfCenterPts, centerPointDistribution),
    });
  },

  help: {
    title: 'Add centerpoint to a 2-level Design (with no prior centerpoint)',
    r: 'help(KivoDOECenterPoints, package = Kivora)',
    body: `
**Description**

Adds runs with every factor halfway between its two levels to the active design. If their results lie off what the other
runs suggest, the response bends in between, and a central composite design is the next step. Repeated, they also show how
much is chance.

All levels must be numbers. The design is a screening or a regular fractional design without center points; the result is
a new design.

**Options**

- *Number of positions*: spreads the center points over the runs, which shows a drift; with 0 they come at the end, or in
  three places if the order of the runs is random.`,
  },
});
