import type { AreaRoutes } from './AreaRoutes';

const names = {
  MOXELS: {
    MOXELS_SETTINGS_LIST: 'MoxelsSettingsList',
    MOXEL_SETTINGS: 'MoxelsMoxelSettings',
  },
} as const;

export const moxelsRouteNames: AreaRoutes<typeof names> = { names };
