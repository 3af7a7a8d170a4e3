import { getLocalizedMoxelManifest } from '@nembra/moxel-controller';
import type { MoxelManifest, MoxelRecord } from '@nembra/moxel-utils';
import { cleanLabel } from '@nembra/primitives';
import { locale } from '~/locales/i18n';

/** What a Moxel calls itself, in the app's language, or where it comes from. */
export function getMoxelName(moxelId: string, moxel: MoxelRecord | undefined): string {
  return cleanLabel(moxel ? getLocalizedManifest(moxel).proposedName : '') || stripMoxelPrefix(moxelId);
}

export function getLocalizedManifest({ manifest, localizationFiles = [] }: MoxelRecord): MoxelManifest {
  return getLocalizedMoxelManifest(manifest, locale, localizationFiles);
}

/** The package's name, or the address that a local one is served from. */
export function stripMoxelPrefix(moxelId: string): string {
  return moxelId.replace(/^(npm|local):/, '');
}
