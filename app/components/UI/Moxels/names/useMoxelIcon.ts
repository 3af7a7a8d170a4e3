import { Engine } from '~/core/Engine';
import { useAsyncResult } from '~/hooks/useAsyncResult';

/** The drawing that a Moxel brings. Its kind is checked where it is drawn. */
export function useMoxelIcon(moxelId: string): string | undefined {
  const { value } = useAsyncResult(() => Engine.context.MoxelController.getMoxelIcon(moxelId), [moxelId]);
  return value ?? undefined;
}
