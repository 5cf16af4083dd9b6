import type { Shell } from '../../shell/host/shell';
import type { MainWindow } from '../mainWindow';
import type { Usage } from '../usage';

interface Means {
  window: MainWindow;
  shell: Pick<Shell, 'openOutside' | 'quit'>;
  usage: Usage;
  supportPage?: string;
}

/** Ends a start that brought no R session: says why, and where to find help. */
export function launchFailure({ window, shell, usage, supportPage }: Means) {
  let told = false;
  return async (reason: string) => {
    if (told) return;
    told = true;
    console.error(`Application launch failed! ${reason}`);
    usage.pageView();
    usage.event({ category: 'app', action: 'launchfail', title: '' });
    const help =
      'You will be redirected to a support page. Please fill in the details of your issue. ' +
      'Click Submit to go to the support page.';
    await window.showBox({
      kind: 'error',
      title: 'Application launch failed!',
      message: supportPage ? `${reason}\n${help}` : reason,
      buttons: [supportPage ? 'Submit' : 'OK'],
    });
    if (supportPage) await shell.openOutside(supportPage);
    await shell.quit(1);
  };
}
