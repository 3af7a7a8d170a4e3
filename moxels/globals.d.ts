import type { MoxelProvider } from '@nembra/moxel-sdk';

declare global {
  /** Sends requests to the wallet. */
  const moxel: MoxelProvider;
  /** Available only with the permission "endowment:ethereum-provider". */
  const ethereum: MoxelProvider;
}
