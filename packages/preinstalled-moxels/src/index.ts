import type { PreinstalledMoxel } from '@nembra/moxel-controller';
import { manifest, moxelId } from './built/message-signing.manifest';
import { sourceCode } from './built/message-signing.source';

/** The Moxels that ship with the app, in the order in which they are installed. */
export const preinstalledMoxels: readonly PreinstalledMoxel[] = Object.freeze([
  {
    moxelId,
    manifest,
    removable: false,
    hidden: true,
    hideMoxelBranding: true,
    loadFiles: () => ({ sourceCode, auxiliaryFiles: [] }),
  },
]);
