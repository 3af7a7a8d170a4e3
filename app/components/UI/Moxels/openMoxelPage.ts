/*
 * Navigates to a Moxel's home or settings page, nested inside the settings view. While no
 * navigation object is held, the call does nothing.
 */
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { openInMain } from '~/util/navigation/openInMain';

export type MoxelPageKind = 'home' | 'settings';

/** Opens a Moxel's own page from anywhere. */
export function openMoxelPage(moxelId: string, page: MoxelPageKind): void {
  const { navigation } = NavigationHolder;
  const target = { screen: RouteNames.MOXELS.MOXEL_PAGE, params: { moxelId, page } };
  if (navigation) openInMain(navigation, { screen: RouteNames.SETTINGS_VIEW, params: target });
}
