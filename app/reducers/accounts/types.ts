export type AccountsState = {
  /** Asks for the accounts to be read again. Nothing does so yet. */
  reloadAccounts: boolean;
};
