import { isExternalBrowserQuote, isNativeProvider, type RampsQuote } from '@nembra/ramps-controller';
import { protectWalletModalVisible } from '~/actions/user';
import { EngineHolder } from '~/core/Engine/holder';
import { setHeadlessOrderContext } from '~/core/Ramps';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import {
  buildQuoteWithRedirectUrl,
  getCheckoutContext,
  getProviderDeeplinkRedirectUrl,
  getQuoteBuyUserAgent,
  getWidgetRedirectConfig,
} from '~/util/ramps';
import { visitInBrowser } from './browserVisit';
import { settleHeadlessReturn } from './checkout/settleHeadlessReturn';
import type { CheckoutParams } from './checkout/types';
import type { RampNavigation } from './flowNavigation';
import { isPaidOrder, readCheckoutOrder } from './headless/readCheckoutOrder';
import { closeSession, getSession, tellOfCheckout } from './headless/sessions';
import { continueWithNativeProvider } from './native/continueWithNativeProvider';
import { reportRampsError } from './reportRampsError';

export type QuotedPurchase = {
  amount: number | string;
  /** A CAIP-19 id. */
  assetId: string;
  /** A CAIP-2 id. */
  chainId?: string;
  walletAddress: string;
  currency: string;
  cryptoSymbol?: string;
  paymentMethodId?: string;
  providerName?: string;
  headlessSessionId?: string;
};

/** Continues the purchase with the quote's provider. Rejects with a text for the user. */
export async function continueWithQuote(
  quote: RampsQuote,
  purchase: QuotedPurchase,
  navigation: RampNavigation,
): Promise<void> {
  const { amountIn, paymentMethod } = quote.quote;
  const isMeant = amountIn === Number(purchase.amount) && paymentMethod === (purchase.paymentMethodId ?? paymentMethod);
  // The quote must match the amount and the payment method on the screen.
  if (!isMeant) throw new Error(strings('fiat_on_ramp.quote_outdated'));
  if (isNativeProvider(quote.providerInfo)) return continueWithNativeProvider(quote, purchase, navigation);
  try {
    await openWidget(quote, purchase, navigation);
  } catch (error) {
    const context = { message: 'The checkout of a provider could not be opened' };
    throw new Error(reportRampsError(error, context, strings('deposit.buildQuote.unexpectedError')));
  }
}

async function openWidget(quote: RampsQuote, purchase: QuotedPurchase, navigation: RampNavigation): Promise<void> {
  const { RampsController } = EngineHolder.context;
  const { walletAddress, headlessSessionId } = purchase;
  const providerCode = quote.provider.split('/').at(-1) ?? '';
  const findWidget = async (forcesBrowser: boolean) => {
    const { useExternalBrowser, redirectUrl } = getWidgetRedirectConfig(quote, providerCode, forcesBrowser);
    const { buyURL } = buildQuoteWithRedirectUrl(quote, redirectUrl).quote;
    if (!buyURL) throw new Error('The quote leads to no checkout');
    return { ...(await RampsController.getBuyWidgetUrl(buyURL)), useExternalBrowser };
  };
  let widget = await findWidget(false);
  // This page returns to an address that an embedded web view cannot open, so use the phone's browser.
  if (
    !widget.useExternalBrowser &&
    isExternalBrowserQuote({ ...quote, quote: { ...quote.quote, buyWidget: widget } })
  ) {
    widget = await findWidget(true);
  }

  const { network, effectiveOrderId: orderId } = getCheckoutContext(purchase, walletAddress, widget.orderId);
  // Store the order now, because the user may pay and never return.
  if (orderId) RampsController.addPrecreatedOrder({ orderId, providerCode, walletAddress, chainId: network });
  const session = getSession(headlessSessionId);
  const region = RampsController.state.userRegion?.regionCode;
  // Records which feature the order belongs to.
  if (orderId && session) {
    setHeadlessOrderContext(orderId, { rampSurface: session.params.rampSurface, region: region ?? '' });
  }
  tellOfCheckout(headlessSessionId, { providerCode, walletAddress, orderId: orderId ?? undefined });
  const checkout: CheckoutParams = {
    url: widget.url,
    providerCode,
    providerName: purchase.providerName,
    walletAddress,
    network,
    currency: purchase.currency,
    cryptocurrency: purchase.cryptoSymbol,
    orderId,
    region,
    userAgent: getQuoteBuyUserAgent(quote),
    headlessSessionId,
    ...(session && { rampType: 'HEADLESS', rampSurface: session.params.rampSurface }),
  };
  if (widget.useExternalBrowser) await visitInPhoneBrowser(checkout, navigation);
  else navigation.navigate(RouteNames.RAMP.CHECKOUT, checkout);
}

/** Waits for the return link. Any app could send it, so the order is read from the service and not from the link. */
async function visitInPhoneBrowser(checkout: CheckoutParams, navigation: RampNavigation): Promise<void> {
  const { url, providerCode, walletAddress, headlessSessionId } = checkout;
  const result = await visitInBrowser(url, getProviderDeeplinkRedirectUrl(providerCode));
  const callbackUrl = result.type === 'returned' && new URL(result.url).search ? result.url : undefined;
  if (headlessSessionId) {
    if (!getSession(headlessSessionId)) return;
    if (callbackUrl) return settleHeadlessReturn(checkout, callbackUrl, navigation.dismissFlow);
    closeSession(headlessSessionId, { reason: 'user_dismissed' });
    navigation.dismissFlow();
    return;
  }
  const found = callbackUrl ? { callbackUrl, providerCode, walletAddress } : await findPaidOrder(checkout);
  // A user who closed the page without paying may want to change something, so the inputs stay.
  if (!found) return;
  ReduxService.store.dispatch(protectWalletModalVisible());
  navigation.showOrder({ ...found, showCloseButton: true });
}

/** Many users close the browser after paying. With the amount still in front of them, they would pay again. */
async function findPaidOrder({ orderId, providerCode, walletAddress }: CheckoutParams) {
  const order = await readCheckoutOrder({ orderId: orderId ?? undefined, providerCode, walletAddress });
  return order && isPaidOrder(order) ? { orderId: order.providerOrderId } : undefined;
}
