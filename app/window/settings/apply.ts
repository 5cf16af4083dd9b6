import type { Handlers } from '../../shared/link';
import type { WindowCalls } from '../../shared/messages';
import { currentSettings, rememberPlotTheme, rememberSettings } from './current';
import { applyRsideSettings } from './rSideSettings';

export const settingsHandlers = {
  async applySettings(settings) {
    rememberSettings(settings);
    document.documentElement.dataset.theme = currentSettings().uitheme;
    await applyRsideSettings(currentSettings());
  },
  async applyPlotTheme(theme) {
    rememberPlotTheme(theme);
  },
} satisfies Partial<Handlers<WindowCalls>>;
