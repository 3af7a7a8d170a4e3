/** Keeps the user's settings that controllers need. */

export {
  getDefaultPreferencesControllerState,
  PreferencesController,
  type PreferencesControllerMessenger,
} from './PreferencesController';
export type {
  GasFeePreference,
  PreferencesControllerActions,
  PreferencesControllerEvents,
  PreferencesControllerMethods,
  PreferencesControllerState,
  TokenSortConfig,
} from './types';
