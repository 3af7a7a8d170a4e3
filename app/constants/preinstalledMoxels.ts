import { preinstalledMoxels } from '@nembra/preinstalled-moxels';

export { preinstalledMoxels };

/**
 * The Moxels that manage the wallet's own accounts on non-EVM chains. Each id is also the origin of the Moxel's
 * requests.
 */
export const BITCOIN_WALLET_MOXEL_ID = 'npm:@nembra/bitcoin-wallet-moxel';
export const SOLANA_WALLET_MOXEL_ID = 'npm:@nembra/solana-wallet-moxel';
export const TRON_WALLET_MOXEL_ID = 'npm:@nembra/tron-wallet-moxel';
export const STELLAR_WALLET_MOXEL_ID = 'npm:@nembra/stellar-wallet-moxel';

const WALLET_MOXEL_IDS: readonly string[] = [
  BITCOIN_WALLET_MOXEL_ID,
  SOLANA_WALLET_MOXEL_ID,
  TRON_WALLET_MOXEL_ID,
  STELLAR_WALLET_MOXEL_ID,
];

export function isMultichainWalletMoxel(moxelId: string | undefined): boolean {
  return moxelId !== undefined && WALLET_MOXEL_IDS.includes(moxelId);
}

export function isMoxelPreinstalled(moxelId: string | undefined): boolean {
  return preinstalledMoxels.some((moxel) => moxel.moxelId === moxelId);
}
