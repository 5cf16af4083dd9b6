import { writeFileSync } from 'node:fs';
import { test } from 'vitest';
import { isDefinition } from '../app/dialogs/base/define';
import { entriesOf } from '../app/dialogs/base/entry';

const modules = import.meta.glob<Record<string, unknown>>(
  ['../app/dialogs/*/*.ts', '!../app/dialogs/base/**', '!**/*.test.ts'],
  { eager: true },
);
test('s', () => {
  const all = Object.values(modules).flatMap((m) =>
    Object.values(m)
      .filter(isDefinition)
      .flatMap((d) => entriesOf({ d })),
  );
  writeFileSync('/tmp/k/summaries.txt', all.map((e) => `${e.modal}: ${e.description}`).join('\n'));
});
