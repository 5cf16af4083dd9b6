import type { Handlers } from '../../shared/link';
import type { WindowCalls } from '../../shared/messages';
import { loadUserConfig } from './appSettings';
import { currentSettings, rememberPlotTheme, rememberSettings } from './current';
import { applyRsideSettings } from './rSideSettings';

export const settingsHandlers = {
  async applySettings(settings) {
    rememberSettings(settings);
    loadUserConfig();
    document.documentElement.dataset.theme = currentSettings().uitheme;
    await applyRsideSettings(currentSettings());
  },
  async applyPlotTheme(theme) {
    rememberPlotTheme(theme);
  },
} satisfies Partial<Handlers<WindowCalls>>;
