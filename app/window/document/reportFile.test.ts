import { expect, test } from 'vitest';
import { reportFile } from './reportFile';

test.each([
  ['/home/ann/study.1/sums.v2.Rmd', { folder: '/home/ann/study.1/', name: 'sums.v2', extension: 'rmd' }],
  ['C:\\Users\\Ann\\sums.html', { folder: 'C:/Users/Ann/', name: 'sums', extension: 'html' }],
  ['/home/study.1/sums', { folder: '/home/study.1/', name: 'sums', extension: '' }],
])('%s lies where code looks for data beside it', (path, parts) => expect(reportFile(path)).toEqual(parts));
