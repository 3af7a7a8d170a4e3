import type { PlayChannel, SimulatedLogin } from './types';

export { SYNCED_KEY } from '../SyncSource';
export type * from './types';

/** The channels of `npm run dapp -- <channel>`. The first one is the default. */
export const simulatedDapps: Record<string, () => Promise<PlayChannel>> = {
  walletconnect: async () => (await import('./walletconnect')).playWalletConnect,
  connect: async () => (await import('./connect')).playConnect,
  sdk: async () => (await import('./sdk')).playSdk,
};

/** Runs `npm run dapp -- cli`. */
export const playCli: PlayChannel<SimulatedLogin> = async (options) => (await import('./cli')).playCli(options);
