import type { Order } from '@nembra/on-ramp-sdk';
import { addFiatOrder, removeFiatCustomIdData } from '~/actions/fiatOrders';
import { keepAsking } from '~/components/UI/Ramp';
import { EngineHolder } from '~/core/Engine/holder';
import { aggregatorOrderToFiatOrder, SDK } from '~/core/Ramps';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { AppLogger } from '~/util/logger';
import { redactUrlForAnalytics } from '~/util/ramps';
import { type AskedSale, isOtherSale } from './isOtherSale';

export type ProviderReturn = {
  callbackUrl: string;
  providerId: string;
  isBuy: boolean;
  /** For which the quote was made. */
  walletAddress?: string;
  customOrderId?: string;
  /** What was to be sold, where the way back leads through the phone: any page and app can send it. */
  askedSale?: AskedSale;
};

/** Keeps the order to which a provider has led back, and gives its id. Fails with a text for the user. */
export async function takeReturnedOrder({
  askedSale,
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
  // A stranger's sale would take the crypto from here, and bring the money to the stranger.
  const isMeant = isBuy || !order || !customOrderId || (await isSameSale(order, { customOrderId, walletAddress }));
  // The wallet may have been erased while nobody answered.
  const isOurs = EngineHolder.context.AccountsController.getAccountByAddress(walletAddress) !== undefined;
  if (!order || !isOurs || !isMeant) {
    AppLogger.error(new Error(`Order could not be retrieved. Callback was ${redactUrlForAnalytics(callbackUrl)}`));
    throw new Error(strings('ramps_order_details.error_message'));
  }
  if (!isBuy && !customOrderId && askedSale && isOtherSale(order, askedSale)) {
    throw new Error(strings('fiat_on_ramp_aggregator.checkout.other_sale'));
  }
  const { dispatch } = ReduxService.store;
  dispatch(addFiatOrder({ ...aggregatorOrderToFiatOrder(order), account: walletAddress }));
  // Of another one the checkout is still to be heard.
  if (customOrderId === order.id) dispatch(removeFiatCustomIdData({ id: customOrderId }));
  return order.id;
}

/** Whether an order is the one for which its checkout was opened. Its provider may have given it an id of its own since. */
async function isSameSale(
  order: Order,
  { customOrderId, walletAddress }: { customOrderId: string; walletAddress: string },
): Promise<boolean> {
  if (order.id === customOrderId) return true;
  const orders = await SDK.orders();
  const own = await keepAsking(() => orders.getSellOrder(customOrderId, walletAddress)).catch(() => undefined);
  return own?.id === order.id;
}
