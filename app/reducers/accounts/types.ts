export type AccountsState = {
  /** True requests that the accounts are read again. It is not set anywhere yet. */
  reloadAccounts: boolean;
};
