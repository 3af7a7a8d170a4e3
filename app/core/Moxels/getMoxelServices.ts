import type { MoxelServices } from '@nembra/moxel-rpc-methods';
import type { EngineMessenger } from '~/core/Engine/types';
import { buildSettings } from '~/platform/build-settings';

const NODE_URLS: Readonly<Record<string, string>> = {
  'npm:@nembra/bitcoin-wallet-moxel': buildSettings.bitcoinNodeUrl,
  'npm:@nembra/solana-wallet-moxel': buildSettings.solanaNodeUrl,
  'npm:@nembra/tron-wallet-moxel': buildSettings.tronNodeUrl,
  'npm:@nembra/stellar-wallet-moxel': buildSettings.stellarNodeUrl,
};

const lockCounts = new WeakMap<EngineMessenger, number>();

/** Returns the addresses and settings that the wallet's own Moxels need. Undefined for any other Moxel. */
export function getMoxelServices(moxelId: string, messenger: EngineMessenger): MoxelServices | undefined {
  if (!Object.hasOwn(NODE_URLS, moxelId)) return undefined;
  const { pricesUrl, tokensUrl } = buildSettings;
  const currency = messenger.call('AssetsController:getState').selectedCurrency;
  return { nodeUrl: NODE_URLS[moxelId]!, pricesUrl, tokensUrl, currency, lockCount: countLocks(messenger) };
}

/** Counts the locks since the first call. */
function countLocks(messenger: EngineMessenger): number {
  if (!lockCounts.has(messenger)) {
    lockCounts.set(messenger, 0);
    messenger.subscribe('KeyringController:lock', () => lockCounts.set(messenger, lockCounts.get(messenger)! + 1));
  }
  return lockCounts.get(messenger)!;
}
