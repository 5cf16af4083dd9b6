# What to expect of small samples from a normal distribution with standard deviation 1, by their size.

# The mean range (d2) and its standard deviation (d3).
d2 <- function(n) range_moments(n)[, 1]
d3 <- function(n) sqrt(range_moments(n)[, 2] - range_moments(n)[, 1]^2)

# The mean standard deviation.
c4 <- function(n) sqrt(2 / (n - 1)) * exp(lgamma(n / 2) - lgamma((n - 1) / 2))

range_moments <- function(n) {
  sizes <- unique(n)
  moments <- vapply(sizes, function(size) {
    beyond <- function(range) 1 - stats::ptukey(range, size, Inf)
    area <- function(curve) stats::integrate(curve, 0, 20, rel.tol = 1e-8)$value
    c(area(beyond), area(function(range) 2 * range * beyond(range)))
  }, numeric(2))
  t(moments)[match(n, sizes), , drop = FALSE]
}
