export type AccountsState = {
  /** Requests to read the accounts again. Not set anywhere yet. */
  reloadAccounts: boolean;
};
