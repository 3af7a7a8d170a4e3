export { askToLock } from './askToLock';
export { openSupport } from './openSupport';
export { SETTINGS_ROWS } from './settingsRows';
