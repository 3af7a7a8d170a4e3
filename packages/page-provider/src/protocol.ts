/** The streams between a page and the wallet, by the names that both sides give them. */
export const EIP1193_CHANNEL = 'nembra-provider';
export const CAIP_CHANNEL = 'nembra-multichain-provider';

/** Marks what the wallet posts into a page's window, where other scripts post as well. */
export const PAGE_TARGET = 'nembra-page';

/** What the wallet tells a page unasked, on the EIP-1193 stream. */
export const NOTIFICATION_NAMES = {
  accountsChanged: 'accountsChanged',
  chainChanged: 'chainChanged',
  unlockStateChanged: 'unlockStateChanged',
} as const;

/** A message for a page, or from one. */
export type ProviderMessage = { name: string; data?: unknown; target?: string };
