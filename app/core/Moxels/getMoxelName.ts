import { getLocalizedMoxelManifest } from '@nembra/moxel-controller';
import type { MoxelManifest, MoxelRecord } from '@nembra/moxel-utils';
import { cleanLabel } from '@nembra/primitives';
import { locale } from '~/locales/i18n';

/** Returns the Moxel's own name in the app's language, or its source if it has none. */
export function getMoxelName(moxelId: string, moxel: MoxelRecord | undefined): string {
  return cleanLabel(moxel ? getLocalizedManifest(moxel).proposedName : '') || stripMoxelPrefix(moxelId);
}

export function getLocalizedManifest({ manifest, localizationFiles = [] }: MoxelRecord): MoxelManifest {
  return getLocalizedMoxelManifest(manifest, locale, localizationFiles);
}

/** Returns the package name, or the address that a local Moxel is served from. */
export function stripMoxelPrefix(moxelId: string): string {
  return moxelId.replace(/^(npm|local):/, '');
}
