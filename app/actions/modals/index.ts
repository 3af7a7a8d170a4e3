export const toggleNetworkModal = (shouldNetworkSwitchPopToWallet = true) =>
  ({ type: 'TOGGLE_NETWORK_MODAL', shouldNetworkSwitchPopToWallet }) as const;
export const toggleCollectibleContractModal = () => ({ type: 'TOGGLE_COLLECTIBLE_CONTRACT_MODAL' }) as const;
/** Without `show`, these actions toggle the modal. */
export const toggleDappTransactionModal = (show: boolean | null = null) =>
  ({ type: 'TOGGLE_DAPP_TRANSACTION_MODAL', show }) as const;
export const toggleInfoNetworkModal = (show?: boolean) => ({ type: 'TOGGLE_INFO_NETWORK_MODAL', show }) as const;
export const toggleSignModal = (show?: boolean) => ({ type: 'TOGGLE_SIGN_MODAL', show }) as const;
/** Prevents other sheets from opening by themselves until the next unlock. */
export const homeSheetOpened = () => ({ type: 'HOME_SHEET_OPENED' }) as const;
