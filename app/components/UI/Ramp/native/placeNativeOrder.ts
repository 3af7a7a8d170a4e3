import {
  isTerminalOrderStatus,
  type RampsOrder,
  RampsOrderStatus,
  type TransakBuyQuote,
} from '@nembra/ramps-controller';
import { protectWalletModalVisible } from '~/actions/user';
import { EngineHolder } from '~/core/Engine/holder';
import { setHeadlessOrderContext } from '~/core/Ramps';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { selectRampsTransakWidgetUrlProxyEnabled } from '~/selectors/featureFlagController/deposit';
import { showAlert } from '~/util/alert';
import { endOpenRampsBuyCufChildrenByName, getCheckoutContext, RAMPS_BUY_CUF_TAG } from '~/util/ramps';
import { TraceName } from '~/util/trace';
import type { RampNavigation } from '../flowNavigation';
import { tellHeadlessOrder } from '../headless/checkout';
import { closeSession, getSession, tellOfCheckout } from '../headless/sessions';
import { checkUserLimits } from './checkUserLimits';
import { failHeadlessPurchase } from './failHeadlessPurchase';
import type { NativePurchase } from './types';

const { RAMP } = RouteNames;
export const NATIVE_PROVIDER = { providerCode: 'transak-native', providerName: 'Transak' };

/** Places the order of a verified user: shows the bank details for a transfer, or the provider's page for a card. */
export async function placeNativeOrder(
  purchase: NativePurchase,
  quote: TransakBuyQuote,
  kycType: string,
  navigation: RampNavigation,
): Promise<void> {
  const { RampsController } = EngineHolder.context;
  const { currency, paymentMethodId, headlessSessionId, walletAddress } = purchase;
  await checkUserLimits(quote, kycType, {
    currency: currency.toUpperCase(),
    paymentMethodId,
    headlessSessionId,
    getUserLimits: (...given) => RampsController.transakGetUserLimits(...given),
    onError: (error) => failHeadlessPurchase(headlessSessionId, error, navigation),
  });
  if (!isBankTransfer(paymentMethodId)) {
    navigation.advance(RAMP.CHECKOUT, await describeCheckout(purchase, quote));
    return;
  }

  // Load all orders first: one that was placed on another phone, or before the wallet was reinstalled, would be
  // cancelled without asking.
  const knowsAll = await RampsController.transakFindOrders(walletAddress);
  const unfinished = findUnfinishedOrder();
  // If the orders could not be read, ask as well: one for another account would also be cancelled.
  const isClear = knowsAll && !unfinished;
  const answer = isClear ? 'new' : await askAboutUnfinished(unfinished, headlessSessionId !== undefined);
  if (answer === 'stay') {
    if (!headlessSessionId) return;
    closeSession(headlessSessionId, { reason: 'user_dismissed' });
    navigation.dismissFlow();
    return;
  }
  if (unfinished && answer === 'open') {
    // If the money has been sent, do not show the bank details again, or the user might pay twice.
    const next = awaitsTransfer(unfinished) ? RAMP.BANK_DETAILS : RAMP.ORDER_PROCESSING;
    navigation.advance(next, { orderId: unfinished.providerOrderId });
    return;
  }
  const order = await RampsController.transakCreateOrder(quote.quoteId, walletAddress, paymentMethodId);
  ReduxService.store.dispatch(protectWalletModalVisible());
  const session = getSession(headlessSessionId);
  if (headlessSessionId && session) {
    tellHeadlessOrder({
      sessionId: headlessSessionId,
      session,
      order,
      rampSurface: session.params.rampSurface,
      regionCode: RampsController.state.userRegion?.regionCode,
      dispatch: (action) => ReduxService.store.dispatch(action),
    });
  }
  endOpenRampsBuyCufChildrenByName(TraceName.RampBuyNativeToOrderCreated, { [RAMPS_BUY_CUF_TAG.SUCCESS]: true });
  navigation.advance(RAMP.BANK_DETAILS, { orderId: order.providerOrderId, headlessSessionId });
}

export const isBankTransfer = (paymentMethodId: string): boolean => /bank[-_]transfer/i.test(paymentMethodId);

async function describeCheckout(purchase: NativePurchase, quote: TransakBuyQuote) {
  const { RampsController } = EngineHolder.context;
  const { walletAddress, headlessSessionId, currency } = purchase;
  // The provider creates the order only after the payment, and the user may never return, so the wallet assigns an id
  // in advance.
  const orderId = crypto.randomUUID();
  const names = { partnerOrderId: orderId };
  const isMadeByApi = selectRampsTransakWidgetUrlProxyEnabled(ReduxService.store.getState());
  const url = isMadeByApi
    ? await RampsController.transakCreateWidgetUrl(quote, walletAddress, names)
    : RampsController.transakGeneratePaymentWidgetUrl(
        await RampsController.transakRequestOtt(),
        quote,
        walletAddress,
        names,
      );
  const { network } = getCheckoutContext(purchase, walletAddress, orderId);
  const { providerCode } = NATIVE_PROVIDER;
  RampsController.addPrecreatedOrder({ orderId, providerCode, walletAddress, chainId: network });
  const session = getSession(headlessSessionId);
  const region = RampsController.state.userRegion?.regionCode;
  // Records which feature the order belongs to, in case the purchase is interrupted.
  if (session) setHeadlessOrderContext(orderId, { rampSurface: session.params.rampSurface, region: region ?? '' });
  tellOfCheckout(headlessSessionId, { providerCode, walletAddress, orderId });
  return {
    ...NATIVE_PROVIDER,
    url,
    orderId,
    walletAddress,
    network,
    currency,
    cryptocurrency: quote.cryptoCurrency,
    region,
    headlessSessionId,
    ...(session && { rampType: 'HEADLESS', rampSurface: session.params.rampSurface }),
  };
}

/** A bank transfer that is expected or on its way. */
const findUnfinishedOrder = (): RampsOrder | undefined =>
  EngineHolder.context.RampsController.state.orders.find(isUnfinishedTransfer);

const isUnfinishedTransfer = ({ provider, status, paymentMethod }: RampsOrder): boolean =>
  Boolean(provider?.id.endsWith(NATIVE_PROVIDER.providerCode)) &&
  status !== RampsOrderStatus.Precreated &&
  !isTerminalOrderStatus(status) &&
  isBankTransfer(paymentMethod?.id ?? '');

/** Whether the user still has to transfer the money for an order. */
export const awaitsTransfer = (order: RampsOrder): boolean =>
  isUnfinishedTransfer(order) && !order.isPaymentSent && order.status !== RampsOrderStatus.Pending;

export const createBankDetailsNavDetails = (orderId: string) =>
  [
    RAMP.TOKEN_SELECTION,
    { screen: RAMP.TOKEN_SELECTION_ROOT, params: { screen: RAMP.BANK_DETAILS, params: { orderId } } },
  ] as const;

/**
 * Asks before a new order: the provider keeps only one bank transfer order for each user. A new one cancels it, and
 * money already sent would not belong to any order.
 */
function askAboutUnfinished(order: RampsOrder | undefined, isHeadless: boolean): Promise<'open' | 'new' | 'stay'> {
  const isPaid = order !== undefined && !awaitsTransfer(order);
  const texts = isPaid ? 'paid_order' : 'unpaid_order';
  return new Promise((resolve) =>
    showAlert({
      title: strings(`deposit.${texts}.title`),
      message: strings(`deposit.${texts}.description`),
      cancelable: false,
      onDropped: () => resolve('stay'),
      buttons: [
        { text: strings('deposit.unpaid_order.not_now'), style: 'cancel', onPress: () => resolve('stay') },
        ...(isPaid
          ? []
          : [
              {
                text: strings('deposit.unpaid_order.start_new'),
                style: 'destructive' as const,
                onPress: () => resolve('new'),
              },
            ]),
        // Not offered for another feature's purchase, which would mistake the old order for its own.
        ...(isHeadless || !order
          ? []
          : [{ text: strings('deposit.unpaid_order.open'), onPress: () => resolve('open') }]),
      ],
    }),
  );
}
