import type { Json } from '@nembra/primitives';
import type { UnknownAction } from '@reduxjs/toolkit';
import { isDeepEqual } from '~/util/isDeepEqual';

/** By account, the state of the request for its notification settings. */
export type AccountStates = Readonly<Record<string, Json>>;
/** The state of an account whose notifications are being fetched again. */
export const REFECHING_ACCOUNTS_STATES = 'loading';

type Update = ReturnType<typeof import('~/actions/notificationsAccountsProvider').updateAccountState>;

export function notificationsAccountsProviderReducer(
  state: AccountStates = {},
  action: Update | UnknownAction,
): AccountStates {
  if (action.type !== 'UPDATE_ACCOUNT_STATE') return state;
  const { payload } = action as Update;
  return Object.keys(payload).length === 0 || isDeepEqual(payload, state) ? state : { ...state, ...payload };
}
