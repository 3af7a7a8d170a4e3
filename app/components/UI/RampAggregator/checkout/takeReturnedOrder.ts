import { addFiatOrder, removeFiatCustomIdData } from '~/actions/fiatOrders';
import { keepAsking } from '~/components/UI/Ramp';
import { EngineHolder } from '~/core/Engine/holder';
import { aggregatorOrderToFiatOrder, SDK } from '~/core/Ramps';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { AppLogger } from '~/util/logger';
import { redactUrlForAnalytics } from '~/util/ramps';

export type ProviderReturn = {
  callbackUrl: string;
  providerId: string;
  isBuy: boolean;
  /** For which the quote was made. */
  walletAddress?: string;
  customOrderId?: string;
};

/** Keeps the order to which a provider has led back, and gives its id. Fails with a text for the user. */
export async function takeReturnedOrder({
  callbackUrl,
  customOrderId,
  isBuy,
  providerId,
  walletAddress,
}: ProviderReturn): Promise<string> {
  if (!walletAddress) {
    AppLogger.error(new Error('No address available for selected asset'));
    throw new Error(strings('fiat_on_ramp_aggregator.webview_error_no_address_provided'));
  }
  const orders = await SDK.orders();
  const order = await keepAsking(() =>
    isBuy
      ? orders.getOrderFromCallback(providerId, callbackUrl, walletAddress)
      : orders.getSellOrderFromCallback(providerId, callbackUrl, walletAddress),
  );
  // The wallet may have been erased while nobody answered.
  const isOurs = EngineHolder.context.AccountsController.getAccountByAddress(walletAddress) !== undefined;
  if (!order || !isOurs) {
    AppLogger.error(new Error(`Order could not be retrieved. Callback was ${redactUrlForAnalytics(callbackUrl)}`));
    throw new Error(strings('ramps_order_details.error_message'));
  }
  const { dispatch } = ReduxService.store;
  dispatch(addFiatOrder({ ...aggregatorOrderToFiatOrder(order), account: walletAddress }));
  if (customOrderId) dispatch(removeFiatCustomIdData({ id: customOrderId }));
  return order.id;
}
