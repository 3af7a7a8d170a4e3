/** The Moxels that ship with the app. None does yet. */
export const preinstalledMoxels: readonly { moxelId: string }[] = [];

/** Also the origin of the approvals that it opens. */
export const SOLANA_WALLET_MOXEL_ID = 'npm:@nembra/solana-wallet-moxel';
