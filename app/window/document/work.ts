import type { Work } from '../../shared/work';
import { showBox } from '../../shell/page/boxes';
import { beginScript, scriptText } from '../editor/rEditor';
import { showEditor } from '../frame/panes';
import { send } from '../host';
import { outputHandlers } from '../output/messages';
import { activate, newOutputWindow, outputTabs } from '../output/tabs';
import { readGroup } from './readTab';
import { showGroup } from './showGroup';

/** What changes within this time, the host hears of at once. */
const interval = 500;

/** The host hears of so many groups at once. All those of a long document together would hold the window up. */
const portion = 10;

const parts = ['#outputTabs', '#outputTabSwitcher', '#console'];

async function wantsResults(): Promise<boolean> {
  const { button } = await showBox({
    kind: 'question',
    title: 'Show your results again?',
    message: 'The window broke down while it showed them. It can begin without them, but then they are lost.',
    buttons: ['Show them', 'Begin without them'],
  });
  return button !== 'Begin without them';
}

/** Shows the work of the page before, and has the host keep that of this one. */
export async function bringBackWork() {
  const all = (await send('hasShownWork')) || (await wantsResults());
  const { script = '', tabs, groups, news } = await send('readWork');
  // Without a pause from here on: what R says next has to find its place.
  if (script) beginScript(script);
  showEditor(!!script);
  const tokens = tabs.map(({ name, ids }) => {
    const token = newOutputWindow(name);
    for (const id of ids) if (all && groups[id]) void showGroup(JSON.parse(groups[id]), id);
    return token;
  });
  activate(tokens[tabs.findIndex(({ active }) => active)] ?? newOutputWindow());
  keepWork(script);
  for (const [name, ask] of news) outputHandlers[name](ask as never);
}

function keepWork(script: string) {
  const changed = new Set<HTMLElement>();
  let told = script;
  let planned: number | undefined = window.setTimeout(tellHost, interval);

  async function tellHost(most = portion) {
    clearTimeout(planned);
    planned = undefined;
    const now = [...changed].slice(0, most);
    for (const group of now) changed.delete(group);
    const running = [
      ...document.querySelectorAll<HTMLElement>('.output-row:has(> .results > .busy-spinner)'),
    ];
    const work: Work = {
      tabs: outputTabs(),
      groups: {},
      running: running.map((row) => row.dataset.row ?? ''),
    };
    if (scriptText() !== told) work.script = told = scriptText();
    await Promise.all(
      now.map(async (group) => {
        if (group.isConnected) work.groups[group.id] = JSON.stringify(await readGroup(group, 'window'));
      }),
    );
    await send('keepWork', work);
    if (changed.size) planned ??= window.setTimeout(tellHost);
  }

  function note(places: Node[]) {
    for (const place of places) {
      const near = place instanceof Element ? place : place.parentElement;
      const group = near?.closest<HTMLElement>('.outputGroup');
      if (group) changed.add(group);
    }
    planned ??= window.setTimeout(tellHost, interval);
  }
  const watcher = new MutationObserver((changes) =>
    note(changes.flatMap(({ target, addedNodes }) => [target, ...addedNodes])),
  );
  // What a result remembers of its dialog does not show.
  document.querySelector('#outputTabs')?.addEventListener('change', ({ target }) => note([target as Node]));
  const attributeFilter = ['hidden', 'aria-selected'];
  const all = { childList: true, characterData: true, subtree: true, attributeFilter };
  for (const part of parts) watcher.observe(document.querySelector(part) as Element, all);
  // The next thing may be that another page begins with it.
  const tellNow = () => (planned || changed.size) && void tellHost(Number.POSITIVE_INFINITY);
  addEventListener('beforeunload', tellNow);
  document.addEventListener('visibilitychange', tellNow);
}
