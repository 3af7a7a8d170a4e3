import { createStack, passParams, type ScreenTable } from '~/util/navigation/createStack';
import { AssetHideConfirmation } from './actions/AssetHideConfirmation';
import { TokenDetails } from './TokenDetails';

export const TOKEN_DETAILS_SCREENS: ScreenTable = {
  AssetStackFlow: createStack({ Asset: { component: TokenDetails, initialParams: passParams } }),
};

export const TOKEN_DETAILS_SHEETS: ScreenTable = { AssetHideConfirmation };
