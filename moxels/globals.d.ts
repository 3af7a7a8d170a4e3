import type { MoxelProvider } from '@nembra/moxel-sdk';

declare global {
  /** Asks the wallet. */
  const moxel: MoxelProvider;
  /** With "endowment:ethereum-provider" only. */
  const ethereum: MoxelProvider;
}
