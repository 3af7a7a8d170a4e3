/**
 * Names the events of hardware wallets, from connecting one and adding its accounts to errors and
 * forgetting it.
 */
export const hardwareEvents = {
  CONNECT_HARDWARE_WALLET: 'Connect Hardware Wallet',
  HARDWARE_WALLET_ACCOUNT_SELECTOR_OPEN: 'Hardware Wallet Account Selector Open',
  HARDWARE_WALLET_ADD_ACCOUNT: 'Hardware Wallet Add Account',
  HARDWARE_WALLET_CONTINUE_CONNECTION: 'Hardware Wallet Continue Connection',
  HARDWARE_WALLET_ERROR: 'Hardware Wallet Error',
  HARDWARE_WALLET_FORGOTTEN: 'Hardware Wallet Forgotten',
  HARDWARE_WALLET_MARKETING: 'Hardware Wallet Marketing',
} as const;
