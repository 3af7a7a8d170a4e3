import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';

export type MoxelPageKind = 'home' | 'settings';

/** Opens what a Moxel shows of its own, from anywhere. */
export function openMoxelPage(moxelId: string, page: MoxelPageKind): void {
  NavigationHolder.navigation?.navigate(RouteNames.SETTINGS_VIEW, {
    screen: RouteNames.MOXELS.MOXEL_PAGE,
    params: { moxelId, page },
  });
}
