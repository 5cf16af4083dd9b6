import { version } from '../../../config.json';

/** What an R Markdown text begins with; knitting fills in the date. */
export const header = (name: string) => `---
title: ${JSON.stringify(name)}
author: Kivora Statistics
date: "\`r format(Sys.time(), '%d %B, %Y, %H:%M:%S')\`" 
output:
  html_document: default
R Version: 4.1.0
KivoraStatistics Version: ${version}
---

`;
