import type { AccountStates } from '~/reducers/notificationsAccountsProvider';

export const updateAccountState = (payload: AccountStates) => ({ type: 'UPDATE_ACCOUNT_STATE', payload }) as const;
