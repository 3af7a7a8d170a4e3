import type { RootState } from '~/store/types';
import { validatedVersionGatedFeatureFlag } from '~/util/remoteFeatureFlag';
import { selectBasicFunctionalityEnabled } from '../settings';
import { selectRemoteFeatureFlags } from './index';

export const ACTIVITY_REDESIGN_LIST_ITEMS_FLAG_NAME = 'tmcuActivityRedesignEnabled';
export const ACTIVITY_REDESIGN_DETAILS_PAGES_FLAG_NAME = 'tmcuTransactionsRedesignEnabled';

export const selectIsActivityRedesignEnabled = (state: RootState) =>
  isOn(state, ACTIVITY_REDESIGN_LIST_ITEMS_FLAG_NAME);

export const selectIsTransactionsRedesignEnabled = (state: RootState) =>
  selectIsActivityRedesignEnabled(state) && isOn(state, ACTIVITY_REDESIGN_DETAILS_PAGES_FLAG_NAME);

/**
 * Whether the design of Activity is decided. False on a phone that has never received the flags, while they may still
 * arrive.
 */
export const selectIsActivityLookKnown = (state: RootState): boolean =>
  !selectBasicFunctionalityEnabled(state) || Object.keys(selectRemoteFeatureFlags(state)).length > 0;

function isOn(state: RootState, name: string): boolean {
  const flag = selectRemoteFeatureFlags(state)[name];
  return validatedVersionGatedFeatureFlag(flag) ?? flag === true;
}
