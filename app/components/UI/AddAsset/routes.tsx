import type { ScreenTable } from '~/util/navigation/createStack';
import { AddAsset } from './AddAsset';
import { ConfirmAddAsset } from './search/ConfirmAddAsset';

export const ADD_ASSET_SCREENS: ScreenTable = {
  AddAsset: { getComponent: () => AddAsset },
  ConfirmAddAsset: { getComponent: () => ConfirmAddAsset },
};
