import DOMPurify from 'dompurify';

const purify = DOMPurify(window);
const loading = new Set(['src', 'srcset', 'poster', 'background', 'href', 'xlink:href']);

/** Whatever a page fetches by itself must lie in the markup; a link may lead anywhere that is safe to open. */
purify.addHook('uponSanitizeAttribute', (element, attribute) => {
  const { attrName: name, attrValue: value } = attribute;
  // A table has a style in every cell; hardly any can load. A backslash may hide the name of a function.
  if (name === 'style') attribute.attrValue = /url|image|\\/i.test(value) ? withoutLoads(value) : value;
  else if (loading.has(name) && element.localName !== 'a' && !/^\s*(?:#|data:image\/)/i.test(value))
    attribute.keepAttr = false;
});

function withoutLoads(style: string): string {
  const { style: parsed } = document.createElement('i');
  parsed.cssText = style;
  for (const name of [...parsed])
    if (/url\((?!["']?(?:#|data:image\/))|image-set\(/i.test(parsed.getPropertyValue(name)))
      parsed.removeProperty(name);
  return parsed.cssText;
}

/**
 * Makes markup from outside safe to show: nothing in it runs, posts or loads, and its own styles reach no
 * further than the element that it is put into.
 */
export function cleanMarkup(markup: string): DocumentFragment {
  const clean = purify.sanitize(markup, {
    RETURN_DOM_FRAGMENT: true,
    FORCE_BODY: true,
    FORBID_TAGS: ['form', 'audio', 'video'],
  }) as DocumentFragment;
  const sheets = [...clean.querySelectorAll('style')];
  for (const sheet of sheets) sheet.remove();
  clean.prepend(...sheets.map((sheet) => ownStyle(sheet.textContent)));
  return clean;
}

function ownStyle(css: string): HTMLStyleElement {
  const sheet = new CSSStyleSheet();
  sheet.replaceSync(css);
  const style = document.createElement('style');
  style.textContent = `@scope {\n${[...sheet.cssRules].map((rule) => rule.cssText).join('\n')}\n}`;
  return style;
}
