import { makeBox, openDialog } from './boxes';

/** Covers the page while another one shows the program; what is in it stays. Gives a way to uncover it. */
export function coverPage(bringBack: () => void): () => void {
  const { dialog } = makeBox({
    kind: 'info',
    title: 'The program is open in another page',
    message: 'Results and scripts stay in the page where they were made. Datasets come along.',
    buttons: ['Show it here'],
  });
  let covered = true;
  openDialog(dialog, () => covered && bringBack());
  return () => {
    covered = false;
    dialog.close();
  };
}
