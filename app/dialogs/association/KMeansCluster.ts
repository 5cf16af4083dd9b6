import { defineDialog, inputSpinner, quoted, rCall, rString, srcVariableList, ticked } from '../base';
import { sameDraws } from '../base/results';
import { clusteredVariables, clusterPlot, clusterResults, showClusters, storedClusters } from './clusters';

const number = (label: string) => inputSpinner({ label, min: 1, max: 9999999, whole: true, value: 10 });

export const KMeansCluster = defineDialog({
  id: 'KMeansCluster',
  title: 'K-Means Cluster',
  name: 'K-Means',
  icon: 'ti-chart-scatter-3d',

  left: { content_var: srcVariableList({ action: 'move' }) },
  right: {
    ...clusteredVariables,
    seeds: number('No of starting seeds'),
    iterations: number('Maximum iterations'),
    ...storedClusters('Variable to store cluster numbers'),
    ...clusterPlot,
  },

  code(
    { destination, clusters, seeds, iterations, storeClusterInDataset, variablename, biplot },
    { dataset },
  ) {
    const how = {
      vars: `c(${quoted(destination)})`,
      centers: clusters,
      'iter.max': iterations,
      'num.seeds': seeds,
      ...ticked({ storeClusterInDataset }),
      varNameForCluster: variablename && rString(variablename),
      dataset: rString(dataset),
    };
    return `${sameDraws}\n${showClusters({
      dataset,
      variables: destination,
      call: rCall('KivoKMeans', how),
      result: 'KivoKmeansRes',
      stored: storeClusterInDataset,
      biplot,
    })}`;
  },

  help: {
    r: 'help(kmeans, package=stats)',
    body: `
**Description**

Puts the rows into as many clusters as you ask for, so that those of a cluster are as alike as can be. It starts with random
centers, gives each row to the nearest one, moves the centers to the means of their rows, and so on until nothing changes.

**Usage**

    KivoKMeans(vars = c("height", "weight"), centers = 2, iter.max = 10, num.seeds = 10, dataset = "people")

**Arguments**

- \`vars\`, \`dataset\`: the variables and the name of their dataset
- \`centers\`: the number of clusters
- \`iter.max\`: how often the centers may move
- \`num.seeds\`: how often it starts anew with other centers; the best result counts
- \`storeClusterInDataset\`, \`varNameForCluster\`: adds the cluster of each row to the dataset, under this name
${clusterResults}

**Package**

Kivora, stats

**Help**

For more, run \`help(kmeans, package = stats)\`.`,
  },
});
