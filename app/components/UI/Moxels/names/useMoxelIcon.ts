import { useAsyncResult } from '~/hooks/useAsyncResult';
import { callMoxelController } from '../callMoxelController';

/** The drawing that a Moxel brings. Its kind is checked where it is drawn. */
export function useMoxelIcon(moxelId: string): string | undefined {
  const { value } = useAsyncResult(() => callMoxelController('getMoxelIcon', moxelId), [moxelId]);
  return value ?? undefined;
}
