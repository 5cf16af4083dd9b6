import { dialogSource, reopenDialog } from '../dialogs/source';
import type { Ribbon } from '../shared/menu';
import { documentHandlers, startDocuments } from './document/start';
import { bringBackWork } from './document/work';
import { editorHandlers, startEditor } from './editor/rEditor';
import { endLoading } from './frame/busy';
import { showRVersion } from './frame/footer';
import { watchKeyboard } from './frame/keyboard';
import { showEditor } from './frame/panes';
import { frameHandlers, startFrame } from './frame/start';
import { zoomKeys } from './frame/zoom';
import { addNewDataset } from './grid/blank';
import { refreshDataset } from './grid/fetchRows';
import { closeDataset, openFileDialog, saveasDataset, saveDataset } from './grid/files';
import { gridHandlers, startGrid } from './grid/start';
import { focusData } from './grid/tabs';
import { joinHost, send } from './host';
import { importPackages } from './importPackages';
import { marketplace } from './marketplace/start';
import { buildRibbon, focusRibbon } from './menu/ribbon';
import { reopenDialogsWith } from './output/groupActions';
import { newCommandGroupWithWindow } from './output/groups';
import { outputHandlers } from './output/messages';
import { startOutput } from './output/start';
import { restartR } from './restart';
import { settingsHandlers } from './settings/apply';
import { showhideThemeDialog } from './settings/themeBox';
import './styles/main.css';

const showRibbon = (ribbon: Ribbon) => buildRibbon(ribbon, dialogSource, actions);
const openMarketplace = marketplace(dialogSource, showRibbon);

joinHost({
  ...frameHandlers,
  ...settingsHandlers,
  ...gridHandlers,
  ...outputHandlers,
  ...editorHandlers,
  ...documentHandlers,
});

const actions = {
  addNewDataset,
  openFileDialog,
  saveDataset,
  saveasDataset,
  closeDataset,
  refreshDataset,
  newCommandGroupWithWindow,
  restartR,
  showhideThemeDialog,
  openMarketplace,
};
startFrame();
startGrid();
startEditor();
startOutput();
startDocuments();
reopenDialogsWith(reopenDialog);
showEditor(false);
watchKeyboard({
  'Ctrl+n': () => newCommandGroupWithWindow(),
  'Ctrl+o': () => openFileDialog(),
  'Ctrl+s': saveasDataset,
  'Ctrl+w': closeDataset,
  f10: focusRibbon,
  ...zoomKeys,
});

// All that is asked of the host goes out at once, and it answers while the page is laid out.
await Promise.all([send('readMenu').then(showRibbon), importPackages(), bringBackWork()]);
await send('pageReady');
endLoading();
void focusData();
await showRVersion();
