import { expect, test } from 'vitest';
import { renderTemplate } from './template';

const data = {
  dataset: { name: 'cars' },
  selected: {
    x: "'a','b'",
    none: '',
    two: '2',
    no: 'FALSE',
    list: ['x', 'y'],
    tricky: '{{dataset.name}} $&',
  },
  rows: [
    { name: 'a', cells: [1, 2] },
    { name: 'b', cells: [] },
  ],
};

test.each([
  ['{{selected.x | safe}}', "'a','b'"],
  ['{{selected.x |safe}}', "'a','b'"],
  ['{{selected.x}}', '&#39;a&#39;,&#39;b&#39;'],
  ['{{selected.x | string}}', `"'a','b'"`],
  ['head({{dataset.name}})', 'head(cars)'],
  ['{{selected.list}}; {{selected.list[1]}}', 'x,y; y'],
  ['{{selected.tricky | safe}}', '{{dataset.name}} $&'],
  ['[{{selected.gone}}{{constructor.name}}]', '[]'],
  ['{{if (options.selected.none ==0)}}a{{#else}}b{{/if}}', 'a'],
  ['{{if (options.selected.two == 2)}}a{{#else}}b{{/if}}', 'a'],
  ['{{if (options.selected.two === 2)}}a{{#else}}b{{/if}}', 'b'],
  ['{{ if (options.selected.no) }}a{{ /if }}', 'a'],
  ['{{if (!(options.selected.none != "" || options.selected.gone) && true)}}a{{/if}}', 'a'],
  ['{{if (options.selected.no =="TRUE")}}a{{if (true)}}b{{/if}}{{#else}}c{{/if}}d', 'cd'],
  ['{{each(options.selected.list)}}{{@index}}:{{@this}} {{/each}}', '0:x 1:y '],
  ['{{each(options.rows)}}{{@this.name}}{{each(@this.cells)}}{{@this}}{{/each}};{{/each}}', 'a12;b;'],
  ['{{each(options.selected.gone)}}a{{/each}}', ''],
])('%s gives %s', (template, text) => expect(renderTemplate(template, data)).toBe(text));

test.each(['{{if (true)}}a', '{{if (true &&)}}a{{/if}}', '{{if ((true)}}a{{/if}}', '{{x | loud}}'])(
  '%s says what is wrong with it',
  (template) => expect(() => renderTemplate(template, data)).toThrow(/template/i),
);
