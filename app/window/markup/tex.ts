import 'katex/dist/katex.min.css';

/** Typesets the TeX between `$$…$$`, `\(…\)` and `\[…\]` below an element. */
export async function typesetTex(element: HTMLElement) {
  if (!/\$\$[\s\S]+\$\$|\\\([\s\S]+\\\)|\\\[[\s\S]+\\\]/.test(element.textContent)) return;
  const { default: render } = await import('katex/contrib/auto-render');
  render(element, {
    delimiters: [
      { left: '$$', right: '$$', display: true },
      { left: '\\[', right: '\\]', display: true },
      { left: '\\(', right: '\\)', display: false },
    ],
    throwOnError: false,
  });
}
