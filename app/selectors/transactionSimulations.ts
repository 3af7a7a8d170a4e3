import type { RootState } from '~/store/types';
import { selectPreferences } from './preferencesController';
import { selectBasicFunctionalityEnabled } from './settings';

/**
 * Whether transactions are simulated before the user confirms them. The simulation service also requires basic
 * functionality.
 */
export const selectUseTransactionSimulations = (state: RootState) =>
  selectPreferences(state).useTransactionSimulations && selectBasicFunctionalityEnabled(state);
