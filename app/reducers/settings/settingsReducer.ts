/*
 * Holds the user's settings, where a handler returns the fields to change and the others keep
 * their values.
 */
import { DEFAULT_LOCK_TIMEOUT } from '~/constants/lockTimes';
import { PrimaryCurrency } from '~/constants/primaryCurrency';
import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';
import type { SettingsState } from './types';

const initialState: SettingsState = {
  searchEngine: 'Brave',
  primaryCurrency: PrimaryCurrency.Fiat,
  lockTime: DEFAULT_LOCK_TIMEOUT,
  basicFunctionalityEnabled: true,
};

export const settingsReducer = createSliceReducer<SettingsState, CreatedActions<typeof import('~/actions/settings')>>(
  initialState,
  {
    SET_SETTINGS: ({ settings }) => settings,
    // `areUnread` must be named here to be cleared, because a field left out of the result would
    // keep its old value.
    TOGGLE_BASIC_FUNCTIONALITY: ({ basicFunctionalityEnabled }) => ({
      basicFunctionalityEnabled,
      areUnread: undefined,
    }),
  },
);
