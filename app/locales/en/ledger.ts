export const ledgerTexts = {
  eth_app_not_open_message: 'Open the Ethereum app on your Ledger, then try again.',
  ledger_disconnected: 'Your Ledger went away. Bring it closer, unlock it and try again.',
  unspecified_error_during_connect: 'Your Ledger could not tell its accounts. Unlock it and try again.',
  connect_title: 'Connect your Ledger',
  connect_description: 'Its keys stay on the device. You approve every payment there.',
  step_unlock: 'Turn on your Ledger, unlock it and switch on its Bluetooth.',
  step_app: 'Open the Ethereum app on it.',
  step_near: 'Hold it near this phone.',
  find: 'Find my Ledger',
  path_description: "Can't find an account? Apps number them in different ways: try another one.",
} as const;
