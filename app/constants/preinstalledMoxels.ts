import type { PreinstalledMoxel } from '@nembra/moxel-controller';

/** The Moxels that ship with the app. */
export const preinstalledMoxels: readonly PreinstalledMoxel[] = [];

/** Also the origin of the approvals that it opens. */
export const SOLANA_WALLET_MOXEL_ID = 'npm:@nembra/solana-wallet-moxel';
