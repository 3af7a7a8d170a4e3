/*
 * Registers the token page as a nested stack, and its sheets as a separate table. The token
 * security screens join the same stack as the page. In the sheets table the security entries are
 * spread first, so a page entry with the same key would replace one of them.
 */
import { TOKEN_SECURITY_SCREENS, TOKEN_SECURITY_SHEETS } from '~/components/UI/TokenSecurity/routes';
import { RouteNames } from '~/navigation/routes';
import { createStack, passParams, type ScreenTable } from '~/util/navigation/createStack';
import { AssetHideConfirmation } from './actions/AssetHideConfirmation';
import { MAPickerSheet } from './candles/MAPickerSheet';
import { TokenDetails } from './TokenDetails';

const AssetStackFlow = createStack({
  Asset: { getComponent: () => TokenDetails, initialParams: passParams },
  ...TOKEN_SECURITY_SCREENS,
});

export const TOKEN_DETAILS_SCREENS: ScreenTable = {
  AssetStackFlow: { getComponent: () => AssetStackFlow },
};

export const TOKEN_DETAILS_SHEETS: ScreenTable = {
  ...TOKEN_SECURITY_SHEETS,
  [RouteNames.MODAL.MOVING_AVERAGE_PICKER]: { getComponent: () => MAPickerSheet },
  AssetHideConfirmation: { getComponent: () => AssetHideConfirmation },
};
