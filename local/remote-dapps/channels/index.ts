import type { PlayChannel } from './types';

export type * from './types';

/** What `npm run dapp -- <channel>` plays, a line for each way to connect. The first is the usual one. */
export const playedChannels: Record<string, () => Promise<PlayChannel>> = {
  walletconnect: async () => (await import('./walletconnect')).playWalletConnect,
};
