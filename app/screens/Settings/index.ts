export { SETTINGS_ROWS } from './settingsRows';
