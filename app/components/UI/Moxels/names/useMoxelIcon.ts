import { Engine } from '~/core/Engine';
import { useAsyncResult } from '~/hooks/useAsyncResult';

/** The Moxel's own icon. `MoxelAvatar` checks its format before it is drawn. */
export function useMoxelIcon(moxelId: string): string | undefined {
  const { value } = useAsyncResult(() => Engine.context.MoxelController.getMoxelIcon(moxelId), [moxelId]);
  return value ?? undefined;
}
