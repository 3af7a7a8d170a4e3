export const ConnectLedgerSelectorsIDs = {
  CONTAINER: 'connect-ledger-container',
  CONTINUE_BUTTON: 'ledger-continue-button',
} as const;
