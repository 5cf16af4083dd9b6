import Split from 'split.js';

const gutterSize = 5;

type Sizes = { beside: number[]; above: number[] };

/** The person's sizes of the panes, in percent. A cookie of all paths, because the page's is new in every run. */
const savedSizes = {
  read(): Sizes {
    const saved = /(?:^|; )panes=([\d.,]+)/.exec(document.cookie)?.[1]?.split(',').map(Number) ?? [];
    const [grid = 49, output = 51, table = 60, editor = 40] = saved;
    return { beside: [grid, output], above: [table, editor] };
  },
  write({ beside, above }: Sizes) {
    const sizes = [...beside, ...above].map((size) => size.toFixed(1));
    // biome-ignore lint/suspicious/noDocumentCookie: the newer way writes cookies for https only.
    document.cookie = `panes=${sizes}; max-age=31536000; Path=/; SameSite=Strict`;
  },
};

/** The grid and the R editor beside the output, with dividers to drag. */
export function splitPanes() {
  const elementStyle = (_side: unknown, size: number, gutter: number) => ({
    'flex-basis': `calc(${size}% - ${gutter}px)`,
  });
  const sizes = savedSizes.read();
  const save = () => savedSizes.write({ beside: beside.getSizes(), above: above.getSizes() });
  const shared = { gutterSize, elementStyle, onDragEnd: save };
  const beside = Split(['#grid', '#output'], { ...shared, sizes: sizes.beside, minSize: 300 });
  const above = Split(['#table', '#consoleWrapper'], {
    ...shared,
    direction: 'vertical',
    sizes: sizes.above,
    minSize: [160, 90],
    onDragStart: () => showEditor(true),
  });
  moveByKeys('.gutter-horizontal', 'Width of the datasets', ['ArrowLeft', 'ArrowRight'], beside, save);
  moveByKeys('.gutter-vertical', 'Height of the datasets', ['ArrowUp', 'ArrowDown'], above, save);
  for (const part of document.querySelectorAll('#minimizeConsole, .editor-bar > h2'))
    part.addEventListener('click', toggleConsole);
}

/** Lets the arrow keys move a divider. */
function moveByKeys(
  divider: string,
  label: string,
  [less, more]: [less: string, more: string],
  panes: Split.Instance,
  moved: () => void,
) {
  const gutter = document.querySelector(divider) as HTMLElement;
  const tell = () => {
    gutter.ariaValueNow = `${Math.round(panes.getSizes()[0] ?? 0)}`;
  };
  Object.assign(gutter, { tabIndex: 0, role: 'separator', ariaLabel: label });
  tell();
  gutter.addEventListener('keydown', ({ key }) => {
    const step = { [less]: -2, [more]: 2 }[key];
    if (!step) return;
    const size = Math.min(Math.max((panes.getSizes()[0] ?? 0) + step, 25), 75);
    panes.setSizes([size, 100 - size]);
    tell();
    moved();
  });
}

/** Shows the R editor, or folds it down to its bar. */
export function showEditor(shown: boolean) {
  document.getElementById('grid')?.classList.toggle('editor-folded', !shown);
  const picture = document.querySelector('#minimizeConsole > .ti');
  if (picture) picture.className = `ti ${shown ? 'ti-minus' : 'ti-chevron-up'}`;
}

function toggleConsole() {
  showEditor(!!document.querySelector('#grid.editor-folded'));
}
