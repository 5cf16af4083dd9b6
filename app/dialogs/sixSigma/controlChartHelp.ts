/** What the help of all Shewhart charts says about their options. */
export const aboutControlCharts = `
**Limits**

The control limits lie as many standard errors from the center line as *Sigma* says. Points beyond them are red: look for what
was different then. Specification limits (LSL, USL) are what the customer asks for, and have nothing to do with these.

**Phases**

Rows are numbers of samples, such as \`1:25\` or \`1, 4, 5, 7:12\`. Without any, all samples count.

- The rows to chart make the limits. Take a time when nothing was wrong
- New data are compared with the limits of the last phase. \`26:999\` takes all from the 26th on, also those of later days
- Further phases get limits of their own, for instance after a machine was repaired

**Tests for special causes**

Each test looks for a pattern that chance hardly ever makes, such as nine points in a row above the center line. The point that
completes it is red and bears the test's number. Every test that you add also gives more false alarms; test 1 alone is a good
start.`;
