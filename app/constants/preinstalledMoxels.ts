export { preinstalledMoxels } from '@nembra/preinstalled-moxels';

/** Also the origin of the approvals that it opens. */
export const SOLANA_WALLET_MOXEL_ID = 'npm:@nembra/solana-wallet-moxel';
