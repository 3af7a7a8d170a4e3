import type { RootState } from '~/store/types';
import { selectPreferences } from './preferencesController';
import { selectBasicFunctionalityEnabled } from './settings';

/** Whether transactions are tried out before they are confirmed. The service is one of those that basic functionality allows. */
export const selectUseTransactionSimulations = (state: RootState) =>
  selectPreferences(state).useTransactionSimulations && selectBasicFunctionalityEnabled(state);
