/*
 * Keeps one flag that starts as false. SET_RELOAD_ACCOUNTS overwrites it with the action's value,
 * which then stays until the next such action.
 */
import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';
import type { AccountsState } from './types';

const initialState: AccountsState = { reloadAccounts: false };

export const accountReducer = createSliceReducer<
  AccountsState,
  CreatedActions<Pick<typeof import('~/actions/accounts'), 'setReloadAccounts'>>
>(initialState, {
  SET_RELOAD_ACCOUNTS: ({ reloadAccounts }) => ({ reloadAccounts }),
});
