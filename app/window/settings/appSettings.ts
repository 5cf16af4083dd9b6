import { DefaultAppConfigurations } from '../../shared/settings';
import { send } from '../host';
import { currentSettings } from './current';
import { changedFields, fillFields, readFields } from './fields';

/** Shows the settings in the fields of their dialog, once that has been made. */
export function loadUserConfig() {
  fillFields(currentSettings());
  enableFields();
}

/** Lets those fields be used that the ticked boxes leave a meaning. */
export function enableFields() {
  const { showLaTex, factorCreationControl } = readFields(DefaultAppConfigurations);
  const enable = (key: keyof typeof DefaultAppConfigurations, enabled = false) =>
    document.getElementById(key)?.toggleAttribute('disabled', !enabled);
  for (const key of ['outputTableTheme', 'outputTableFont', 'outputTableFontSize'] as const)
    enable(key, !showLaTex);
  enable('maxfactorcount', factorCreationControl);
}

/** Stores what has changed in the dialog's fields; it applies as soon as the host sends it back. */
export function saveUserConfig() {
  const chosen = changedFields(currentSettings(), DefaultAppConfigurations);
  if (chosen.disableGA !== undefined) {
    const title = 'disableGA flag changed';
    void send('usageEvent', { category: 'disableGA', action: `${chosen.disableGA}`, title });
    void send('log', {
      message: `disableGA changed to : ${chosen.disableGA}`,
      source: 'appsettings',
      event: '',
    });
  }
  return send('saveSettings', chosen);
}
