import type { PlayChannel, PlayedLogin } from './types';

export { SYNCED_KEY } from '../SyncSource';
export type * from './types';

/** What `npm run dapp -- <channel>` plays, a line for each way to connect. The first is the usual one. */
export const playedChannels: Record<string, () => Promise<PlayChannel>> = {
  walletconnect: async () => (await import('./walletconnect')).playWalletConnect,
  connect: async () => (await import('./connect')).playConnect,
  sdk: async () => (await import('./sdk')).playSdk,
};

/** What `npm run dapp -- cli` plays. */
export const playCli: PlayChannel<PlayedLogin> = async (options) => (await import('./cli')).playCli(options);
