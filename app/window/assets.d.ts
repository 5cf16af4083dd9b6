/** A picture is bundled as a file; importing it gives its address. */
declare module '*.svg' {
  const address: string;
  export default address;
}

declare module '*.css';

declare module '*.css?raw' {
  const text: string;
  export default text;
}
