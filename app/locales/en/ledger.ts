export const ledgerTexts = {
  eth_app_not_open_message: 'Open the Ethereum app on your Ledger, then try again.',
  ledger_disconnected: 'Your Ledger went away. Bring it closer, unlock it and try again.',
  unspecified_error_during_connect: 'Your Ledger could not tell its accounts. Unlock it and try again.',
} as const;
