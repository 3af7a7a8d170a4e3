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
  /** The address for which the quote was made. */
  walletAddress?: string;
  customOrderId?: string;
  /**
   * The requested sale. Needed if the user returns through the phone's browser, because any page or app can open the
   * return link.
   */
  askedSale?: AskedSale;
};

/**
 * Stores the order with which a provider has returned the user, and resolves to its id. Rejects with a text for the
 * user.
 */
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
  // A forged return link could name somebody else's sale: the user would send the crypto, and the other person would
  // get the money.
  const isMeant = isBuy || !order || !customOrderId || (await isSameSale(order, { customOrderId, walletAddress }));
  // The wallet may have been erased while the service did not answer.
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
  // The result of any other checkout is still open, so its id is kept.
  if (customOrderId === order.id) dispatch(removeFiatCustomIdData({ id: customOrderId }));
  return order.id;
}

/** Whether the order belongs to this checkout. Its provider may have given it a new id since. */
async function isSameSale(
  order: Order,
  { customOrderId, walletAddress }: { customOrderId: string; walletAddress: string },
): Promise<boolean> {
  if (order.id === customOrderId) return true;
  const orders = await SDK.orders();
  const own = await keepAsking(() => orders.getSellOrder(customOrderId, walletAddress)).catch(() => undefined);
  return own?.id === order.id;
}
