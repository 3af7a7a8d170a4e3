import type { RampsQuote, TransakBuyQuote } from '@nembra/ramps-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { RouteNames } from '~/navigation/routes';
import { getHasAgreedTransakNativePolicy } from '~/selectors/fiatOrders';
import type { QuotedPurchase } from '../continueWithQuote';
import type { RampNavigation } from '../flowNavigation';
import { placeNativeOrder } from './placeNativeOrder';
import { routeNativeProviderBuy } from './routeNativeProviderBuy';
import { checkExistingToken, isHttpUnauthorized } from './signIn';
import type { NativePurchase } from './types';

const { RAMP } = RouteNames;

/** Continues a purchase with the provider whose checkout is built into the wallet. */
export async function continueWithNativeProvider(
  quote: RampsQuote,
  { amount, assetId, chainId, currency, paymentMethodId, walletAddress, headlessSessionId }: QuotedPurchase,
  navigation: RampNavigation,
): Promise<void> {
  const purchase: NativePurchase = {
    amount: String(amount),
    currency,
    assetId,
    chainId: chainId ?? assetId.split('/')[0] ?? '',
    paymentMethodId: paymentMethodId ?? quote.quote.paymentMethod,
    walletAddress,
    headlessSessionId,
  };
  await routeNativeProviderBuy(quote, purchase, {
    currency,
    hasAgreedToPolicy: getHasAgreedTransakNativePolicy(ReduxService.store.getState()),
    checkExistingToken,
    getBuyQuote: () => getNativeQuote(purchase),
    routeAfterAuthentication: (nativeQuote) => routeAfterAuthentication(purchase, nativeQuote, navigation),
    openEnterEmail: () => navigation.navigate(RAMP.ENTER_EMAIL, purchase),
    openVerifyIdentity: () => navigation.navigate(RAMP.VERIFY_IDENTITY, purchase),
  });
}

const getNativeQuote = ({ currency, assetId, chainId, paymentMethodId, amount }: NativePurchase) =>
  EngineHolder.context.RampsController.transakGetBuyQuote(currency, assetId, chainId, paymentMethodId, amount);

/** Continues a purchase after a step, with a new quote, because the earlier one may have expired. */
export async function resumeNativePurchase(purchase: NativePurchase, navigation: RampNavigation): Promise<void> {
  await routeAfterAuthentication(purchase, await getNativeQuote(purchase), navigation);
}

/** Opens the screen for the next data that the provider needs, or places the order. */
export async function routeAfterAuthentication(
  purchase: NativePurchase,
  quote: TransakBuyQuote,
  navigation: RampNavigation,
): Promise<void> {
  const { RampsController } = EngineHolder.context;
  try {
    const { status, kycType, isAllowedToPlaceOrder } = await RampsController.transakGetKycRequirement(quote.quoteId);
    const next = { purchase, quoteId: quote.quoteId };
    if (isAllowedToPlaceOrder) await placeNativeOrder(purchase, quote, kycType, navigation);
    else if (status === 'NOT_SUBMITTED') navigation.advance(RAMP.BASIC_INFO, next);
    else if (status === 'ADDITIONAL_FORMS_REQUIRED') navigation.advance(RAMP.ADDITIONAL_VERIFICATION, next);
    else navigation.advance(RAMP.KYC_PROCESSING, next);
  } catch (error) {
    if (!isHttpUnauthorized(error)) throw error;
    navigation.advance(RAMP.ENTER_EMAIL, purchase);
  }
}
