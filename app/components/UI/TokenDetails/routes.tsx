import { createStack, passParams, type ScreenTable } from '~/util/navigation/createStack';
import { AssetHideConfirmation } from './actions/AssetHideConfirmation';
import { TokenDetails } from './TokenDetails';

const AssetStackFlow = createStack({ Asset: { getComponent: () => TokenDetails, initialParams: passParams } });

export const TOKEN_DETAILS_SCREENS: ScreenTable = {
  AssetStackFlow: { getComponent: () => AssetStackFlow },
};

export const TOKEN_DETAILS_SHEETS: ScreenTable = {
  AssetHideConfirmation: { getComponent: () => AssetHideConfirmation },
};
