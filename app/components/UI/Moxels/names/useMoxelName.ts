/*
 * Gives a Moxel's display name from the store and renders the caller again when it changes.
 */
import { useSelector } from 'react-redux';
import { getMoxelName } from '~/core/Moxels';
import { selectMoxel } from '~/selectors/moxels';
import type { RootState } from '~/store/types';

export function useMoxelName(moxelId: string): string {
  return useSelector((state: RootState) => getMoxelName(moxelId, selectMoxel(state, moxelId)));
}
