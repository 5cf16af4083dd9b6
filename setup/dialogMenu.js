// Writes the application's menu file, dialogs.json, from the chapters in app/dialogs/menu/.
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { parse } from 'yaml';

/** The ribbon's chapters, from left to right. */
const chapters = [
  'file',
  'datasets',
  'variables',
  'analysis',
  'distribution',
  'graphics',
  'agreement',
  'modelFitting',
  'modelTuning',
  'modelEvaluation',
  'forecasting',
  'sixSigma',
  'doe',
  'tools',
];

/**
 * Puts the chapters together; the ids in them become the paths of their dialogs. An id without a dialog is left
 * out, and so is a group that is empty. `problems` names those ids, and the dialogs that no chapter names.
 * @param {string} project
 * @param {import('./dialogList.js').FoundDialog[]} dialogs
 */
export function composeMenu(project, dialogs) {
  const paths = new Map(dialogs.map(({ path, entry }) => [entry.modal, path]));
  const placed = new Set();
  /** @type {string[]} */
  const problems = [];
  const menu = chapters.map((chapter) => {
    const file = `app/dialogs/menu/${chapter}.yaml`;
    /** @param {string} id */
    const place = (id) => {
      const path = paths.get(id);
      if (!path) problems.push(`${file} names "${id}", and there is no such dialog.`);
      placed.add(id);
      return path ?? [];
    };
    const { buttons, ...record } = parse(readFileSync(join(project, file), 'utf8'));
    return {
      ...record,
      buttons: (buttons ?? []).flatMap((/** @type {any} */ button) => {
        if (typeof button === 'string') return place(button);
        if (!('children' in button)) return button;
        const children = (button.children ?? []).flatMap(place);
        return children.length ? { ...button, children } : [];
      }),
    };
  });
  for (const [id, path] of paths) {
    if (!placed.has(id)) problems.push(`No chapter in app/dialogs/menu/ names "${id}" (${path}).`);
  }
  return { menu, problems };
}
