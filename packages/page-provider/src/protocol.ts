/** The names of the streams between a page and the wallet. Both sides use them. */
export const EIP1193_CHANNEL = 'nembra-provider';
export const CAIP_CHANNEL = 'nembra-multichain-provider';

/** Marks the wallet's messages to a page's window, where other scripts post messages too. */
export const PAGE_TARGET = 'nembra-page';

/** The notifications from the wallet to a page, on the EIP-1193 stream. */
export const NOTIFICATION_NAMES = {
  accountsChanged: 'accountsChanged',
  chainChanged: 'chainChanged',
  unlockStateChanged: 'unlockStateChanged',
} as const;

/** A message to or from a page. */
export type ProviderMessage = { name: string; data?: unknown; target?: string };
