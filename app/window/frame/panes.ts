import Split from 'split.js';

const gutterSize = 5;

/** The grid and the R editor beside the output, with dividers to drag. */
export function splitPanes() {
  const elementStyle = (_side: unknown, size: number, gutter: number) => ({
    'flex-basis': `calc(${size}% - ${gutter}px)`,
  });
  Split(['#grid', '#output'], { sizes: [49, 51], minSize: 300, gutterSize, elementStyle });
  Split(['#table', '#consoleWrapper'], {
    direction: 'vertical',
    sizes: [60, 40],
    minSize: [160, 90],
    gutterSize,
    elementStyle,
    onDragStart: () => showEditor(true),
  });
  document.getElementById('minimizeConsole')?.addEventListener('click', toggleConsole);
}

/** Shows the R editor, or folds it down to its bar. */
export function showEditor(shown: boolean) {
  document.getElementById('grid')?.classList.toggle('editor-folded', !shown);
  const picture = document.querySelector('#minimizeConsole > .ti');
  if (picture) picture.className = `ti ${shown ? 'ti-minus' : 'ti-chevron-up'}`;
}

export function toggleConsole() {
  showEditor(!!document.querySelector('#grid.editor-folded'));
}
