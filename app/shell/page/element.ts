/** Makes an element. Texts among its children are set as text. */
export function element<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  properties: Partial<HTMLElementTagNameMap[Tag]> = {},
  ...children: (Node | string)[]
): HTMLElementTagNameMap[Tag] {
  const made = Object.assign(document.createElement(tag), properties);
  made.append(...children);
  return made;
}

/** An icon by its class, such as "ti-table". */
export const icon = (name: string): HTMLElement =>
  element('i', { className: `ti ${name}`, ariaHidden: 'true' });
