import { useSelector } from 'react-redux';
import { getMoxelName } from '~/core/Moxels';
import { selectCallableMoxelIds, selectMoxels } from '~/selectors/moxels';
import type { RootState } from '~/store/types';

export function useCallableMoxels(origin: string): { id: string; name: string }[] {
  const ids = useSelector((state: RootState) => selectCallableMoxelIds(state, origin));
  const moxels = useSelector(selectMoxels);
  return ids.map((id) => ({ id, name: getMoxelName(id, moxels[id]) }));
}
