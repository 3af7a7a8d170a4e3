/** The Moxels that ship with the app, built from the folder `moxels`. */

import type { PreinstalledMoxel } from '@nembra/moxel-controller';
import * as bitcoin from './built/bitcoin-wallet.manifest';
import { sourceCode as bitcoinSource } from './built/bitcoin-wallet.source';
import * as messageSigning from './built/message-signing.manifest';
import { sourceCode as messageSigningSource } from './built/message-signing.source';
import * as solana from './built/solana-wallet.manifest';
import { sourceCode as solanaSource } from './built/solana-wallet.source';
import * as stellar from './built/stellar-wallet.manifest';
import { sourceCode as stellarSource } from './built/stellar-wallet.source';
import * as tron from './built/tron-wallet.manifest';
import { sourceCode as tronSource } from './built/tron-wallet.source';

/** Users see these Moxels as part of the wallet, so their names and branding are hidden. */
const ownMoxel = (
  { moxelId, manifest }: Pick<PreinstalledMoxel, 'moxelId' | 'manifest'>,
  loadSource: () => string,
): PreinstalledMoxel => ({
  moxelId,
  manifest,
  removable: false,
  hidden: true,
  hideMoxelBranding: true,
  loadFiles: () => ({ sourceCode: loadSource(), auxiliaryFiles: [] }),
});

/** The Moxels that ship with the app, in the order in which they are installed. */
export const preinstalledMoxels: readonly PreinstalledMoxel[] = Object.freeze([
  ownMoxel(messageSigning, () => messageSigningSource),
  ownMoxel(solana, () => solanaSource),
  ownMoxel(bitcoin, () => bitcoinSource),
  ownMoxel(tron, () => tronSource),
  ownMoxel(stellar, () => stellarSource),
]);
