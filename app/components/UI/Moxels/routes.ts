import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { MoxelPage } from './pages/MoxelPage';
import { MoxelSettingsScreen } from './settings/MoxelSettings';
import { MoxelsSettingsList } from './settings/MoxelsSettingsList';

/** These screens belong to the stack of the settings. */
export const MOXELS_SCREENS: ScreenTable = {
  [RouteNames.MOXELS.MOXELS_SETTINGS_LIST]: { getComponent: () => MoxelsSettingsList },
  [RouteNames.MOXELS.MOXEL_SETTINGS]: { getComponent: () => MoxelSettingsScreen as never },
  [RouteNames.MOXELS.MOXEL_PAGE]: { getComponent: () => MoxelPage },
};
