export const fleissHelp = `
**Description**

Tells how well two or more raters agree who sort the same cases into categories. Kappa is 1 when they always agree, 0 when they
agree no more often than by chance, and below 0 when they agree less.

**Usage**

    KivoFleissKappa(people[c("first", "second", "third")], weights = "unweighted", conflev = 0.95)

**Arguments**

- \`ratings\`: a data frame with a column for each rater
- \`weights\`: how much unequal ratings agree. "unweighted" says not at all, which is right for categories without order; "linear"
  and "quadratic" go by the distance of two ratings or its square, "radical" by its root, "ordinal" by ranks, "ratio" by the
  distance in relation to the ratings' size, "circular" for ratings that begin anew after the last, such as months, and
  "bipolar" stresses the ends of the scale
- \`categ.labels\`: all categories, where some were never chosen
- \`conflev\`: how sure the confidence interval is to hold the true value
- \`N\`: the size of the population, when the cases are a large part of it

**Value**

Kappa with its standard error, confidence interval and p-value, and how often the raters agree in fact and by chance.

**Package**

Kivora`;
