import { outsideTexts } from '../../shared/rText';

/** Takes out of R code what optional parts leave behind: blank lines, doubled plus signs, empty arguments. */
export const removenewline = (code: string): string => outsideTexts(code, tidy);

const tidy = (code: string) =>
  code
    .replace(/\n\t+/g, '\n\t')
    .replace(/\n\s*\n/g, '\n')
    .replace(/\+\s*\+/g, '+')
    .replace(/\n\s{3,}/g, '\n\t')
    .replace(/,[\s*]*,/g, ',');
