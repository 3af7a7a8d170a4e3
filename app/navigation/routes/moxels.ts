import type { AreaRoutes } from './AreaRoutes';

const names = {
  MOXELS: {
    MOXELS_SETTINGS_LIST: 'MoxelsSettingsList',
    MOXEL_SETTINGS: 'MoxelsMoxelSettings',
    MOXEL_PAGE: 'MoxelsMoxelPage',
  },
} as const;

type Params = {
  [names.MOXELS.MOXEL_SETTINGS]: { moxelId: string };
  /** A page that the Moxel defines itself. */
  [names.MOXELS.MOXEL_PAGE]: { moxelId: string; page: 'home' | 'settings' };
};

export const moxelsRouteNames: AreaRoutes<typeof names, Params> = { names };
