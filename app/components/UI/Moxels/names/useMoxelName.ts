import { cleanLabel } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { selectMoxel } from '~/selectors/moxels';
import type { RootState } from '~/store/types';

/** What a Moxel calls itself, or where it comes from. */
export function useMoxelName(moxelId: string): string {
  const proposed = useSelector((state: RootState) => selectMoxel(state, moxelId)?.manifest.proposedName);
  return cleanLabel(proposed ?? '') || stripMoxelPrefix(moxelId);
}

/** The package's name, or the address that a local one is served from. */
export function stripMoxelPrefix(moxelId: string): string {
  return moxelId.replace(/^(npm|local):/, '');
}
