export const changeBkslashToFrwdslash = (path: string) => path.replaceAll('\\', '/');

export const isNonASCIIcharPresent = (text: string) => /[\u0080-\uffff]/.test(text);

/** Whether every program that is to read a file finds it under this path. */
export const hasValidPathchars = (path: string) => !isNonASCIIcharPresent(path) && !/['"|<>?]/.test(path);
