export const AccountsActionType = { SET_RELOAD_ACCOUNTS: 'SET_RELOAD_ACCOUNTS' } as const;

export const setReloadAccounts = (reloadAccounts: boolean) =>
  ({ type: AccountsActionType.SET_RELOAD_ACCOUNTS, reloadAccounts }) as const;
