import { useSelector } from 'react-redux';
import { selectMoxel } from '~/selectors/moxels';
import type { RootState } from '~/store/types';
import { getMoxelName } from './getMoxelName';

export function useMoxelName(moxelId: string): string {
  return useSelector((state: RootState) => getMoxelName(moxelId, selectMoxel(state, moxelId)));
}
