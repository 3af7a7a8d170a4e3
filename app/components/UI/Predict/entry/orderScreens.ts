import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { addDeviceVerificationCodeScreenOptions as options } from '~/util/navigation/nativeStackOptions';
import { BuyPreviewScreen, SellPreviewScreen } from '../order/PreviewScreens';

const { BUY_PREVIEW, SELL_PREVIEW } = RouteNames.PREDICT.MODALS;

/** The screens to buy and to sell. Without them, prices are only displayed. */
export const ORDER_SCREENS: ScreenTable = {
  [BUY_PREVIEW]: { getComponent: () => BuyPreviewScreen, options },
  [SELL_PREVIEW]: { getComponent: () => SellPreviewScreen, options },
};
