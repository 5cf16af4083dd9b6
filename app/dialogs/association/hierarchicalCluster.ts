import {
  checkbox,
  defineDialog,
  labelVar,
  optionsVar,
  quoted,
  radioButton,
  rCall,
  rString,
  srcVariableList,
  ticked,
} from '../base';
import { clusteredVariables, clusterPlot, clusterResults, showClusters, storedClusters } from './clusters';

const method = (label: string, value: string) => radioButton({ no: 'rdgrp1', label, value });
const distance = (label: string, value: string) => radioButton({ no: 'rdgrp2', label, value });

export const hierarchicalCluster = defineDialog({
  id: 'hierarchicalCluster',
  title: 'Hierarchical Cluster',
  name: 'Hierarchical',
  icon: 'ti-sitemap',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    ...clusteredVariables,
    ...storedClusters('Variable name to store clusters'),
    ...clusterPlot,
    dendogram: checkbox({ label: 'Plot cluster dendrogram' }),
  },
  bottom: {
    opts: optionsVar({
      content: {
        label1: labelVar({ label: 'Method', h: 5 }),
        ward: radioButton({ no: 'rdgrp1', label: 'Wards Method', value: 'ward.D', state: 'checked' }),
        single: method('Single Linkage', 'single'),
        complete: method('Complete Linkage', 'complete'),
        average: method('Average Linkage', 'average'),
        mcquitty: method("McQuitty's Method", 'mcquitty'),
        median: method('Median Linkage', 'median'),
        centroid: method('Centroid Linkage', 'centroid'),
        label2: labelVar({ label: 'Metric', h: 5 }),
        euclidean: radioButton({
          no: 'rdgrp2',
          label: 'Euclidean',
          value: 'euclidean',
          state: 'checked',
        }),
        squared: distance('Squared-Euclidean', 'squared-euclidean'),
        manhattan: distance('Manhattan (City Block)', 'city-block'),
        none: distance('No Transformation', 'untransformed'),
      },
    }),
  },

  code(
    { destination, clusters, storeClusterInDataset, variablename, biplot, dendogram, rdgrp1, rdgrp2 },
    { dataset },
  ) {
    const how = {
      varsToCluster: `c(${quoted(destination)})`,
      method: rString(rdgrp1),
      noOfClusters: clusters,
      distance: rString(rdgrp2),
      ...ticked({ assignClusterToDataset: storeClusterInDataset }),
      label: variablename && rString(variablename),
      dataset: rString(dataset),
    };
    const measured = rString(`Method: ${rdgrp1}, distance: ${rdgrp2}`);
    const tree = [
      rCall('plot', 'KivoHierClust$tree', {
        labels: `if (nrow(${dataset}) > 60) FALSE`,
        // As many names as there are have room beside each other.
        cex: `min(1, 5 * par("pin")[1] / nrow(${dataset}))`,
        xlab: '"Rows"',
        sub: measured,
      }),
      ...(Number(clusters) > 1 ? [`rect.hclust(KivoHierClust$tree, k = ${clusters})`] : []),
    ];
    return showClusters({
      dataset,
      variables: destination,
      call: rCall('KivoHierClus', how),
      result: 'KivoHierClust',
      stored: storeClusterInDataset,
      charts: {
        'The order in which the rows were joined, with a box around each cluster': dendogram ? tree : [],
      },
      biplot,
    });
  },

  help: {
    r: 'help(hclust, package=stats)',
    body: `
**Description**

Joins the two rows that are most alike, then the next two rows or groups, and so on until all are one. Cut at the right
height, this tree gives as many clusters as you ask for.

**Usage**

    KivoHierClus(
      varsToCluster = c("height", "weight"), method = "ward.D", noOfClusters = 2, distance = "euclidean",
      dataset = "people")

**Arguments**

- \`varsToCluster\`, \`dataset\`: the variables and the name of their dataset
- \`method\`: how the distance of two groups is found. "single" takes their nearest rows, "complete" the farthest, "average"
  the mean of all distances, "centroid" and "median" that of their centers; "mcquitty" gives both halves of a group the same
  weight; "ward.D" joins what adds the least variation, and gives compact groups.
- \`noOfClusters\`: the number of clusters
- \`distance\`: "euclidean", "squared-euclidean", "city-block" (the sum of all differences), or "untransformed" where the
  variables hold the distances themselves, one for each row
- \`assignClusterToDataset\`, \`label\`: adds the cluster of each row to the dataset, under this name
${clusterResults}

**Package**

Kivora, stats

**Help**

For more, run \`help(hclust, package = stats)\`.`,
  },
});
