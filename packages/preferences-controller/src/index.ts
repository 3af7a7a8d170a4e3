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
