import type { MoxelServices } from '@nembra/moxel-rpc-methods';
import { buildSettings } from '~/platform/build-settings';

const NODE_URLS: Readonly<Record<string, string>> = {
  'npm:@nembra/bitcoin-wallet-moxel': buildSettings.bitcoinNodeUrl,
  'npm:@nembra/solana-wallet-moxel': buildSettings.solanaNodeUrl,
  'npm:@nembra/tron-wallet-moxel': buildSettings.tronNodeUrl,
  'npm:@nembra/stellar-wallet-moxel': buildSettings.stellarNodeUrl,
};

/** Where the services of one of the wallet's own Moxels are. Nothing for any other. */
export function getMoxelServices(moxelId: string, currency: string): MoxelServices | undefined {
  if (!Object.hasOwn(NODE_URLS, moxelId)) return undefined;
  const { pricesUrl, tokensUrl } = buildSettings;
  return { nodeUrl: NODE_URLS[moxelId]!, pricesUrl, tokensUrl, currency };
}
