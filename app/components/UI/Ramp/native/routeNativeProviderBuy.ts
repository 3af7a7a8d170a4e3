/*
 * Decides how a purchase with the native provider goes on after an amount has been entered. Values
 * from the input win over the defaults in the flow; a stored sign-in then leads to a quote and the
 * order step, and a missing one opens a sign-in screen. Screens and requests are reached through
 * the flow's functions. A failure is reported here and thrown again with a text for the user, so
 * the caller must catch it.
 */
import type { RampsQuote, TransakBuyQuote } from '@nembra/ramps-controller';
import { strings } from '~/locales/i18n';
import {
  endOpenRampsBuyCufChildrenByName,
  endRampsBuyCufChildTrace,
  RAMPS_BUY_CUF_END_REASON,
  RAMPS_BUY_CUF_PATH,
  RAMPS_BUY_CUF_TAG,
  startRampsBuyCufChildTrace,
} from '~/util/ramps';
import { TraceName } from '~/util/trace';
import { reportRampsError } from '../reportRampsError';

export type NativeBuyInput = {
  amount: number | string;
  /** A CAIP-19 id. */
  assetId: string;
  currency?: string;
  chainId?: string;
  paymentMethodId?: string;
  headlessSessionId?: string;
};

type PurchaseToSignInFor = { amount: string; currency: string; assetId: string; headlessSessionId?: string };

/** Defaults for missing input values, and the functions that open the next steps. */
export type NativeBuyFlow = {
  currency: string;
  selectedToken?: { chainId?: string } | null;
  selectedPaymentMethod?: { id: string } | null;
  hasAgreedToPolicy: boolean;
  checkExistingToken(): Promise<boolean>;
  getBuyQuote(
    currency: string,
    assetId: string,
    chainId: string,
    paymentMethodId: string,
    amount: string,
  ): Promise<TransakBuyQuote | undefined>;
  routeAfterAuthentication(quote: TransakBuyQuote, amount: string): Promise<void> | void;
  openEnterEmail(params: PurchaseToSignInFor): void;
  openVerifyIdentity(params: PurchaseToSignInFor): void;
};

const { SUCCESS, REASON, PATH } = RAMPS_BUY_CUF_TAG;
const STAGE = TraceName.RampBuyNativeToOrderCreated;

/**
 * Continues a purchase with the native provider: with the order if the user is signed in, otherwise with the sign-in.
 */
export async function routeNativeProviderBuy(
  _quote: RampsQuote,
  input: NativeBuyInput,
  flow: NativeBuyFlow,
): Promise<void> {
  const { amount, assetId, headlessSessionId, currency = flow.currency } = input;
  // Only null and undefined fall through to the next value, so an empty string in the input is
  // kept.
  const chainId = input.chainId ?? flow.selectedToken?.chainId ?? '';
  const paymentMethodId = input.paymentMethodId ?? flow.selectedPaymentMethod?.id ?? '';
  const unexpected = strings('deposit.buildQuote.unexpectedError');
  // Without a session, an empty id is let through to the quote request. This check runs before the
  // trace starts, so there is none to end.
  if (!paymentMethodId && headlessSessionId) {
    const error = new Error('Native provider flow requires a payment method');
    const context = { message: 'Missing payment method for native provider flow' };
    throw new Error(reportRampsError(error, context, unexpected));
  }
  const superseded = { [SUCCESS]: false, [REASON]: RAMPS_BUY_CUF_END_REASON.SUPERSEDED };
  // Must come before the new trace starts, because it ends traces by name and would end the new
  // one too.
  endOpenRampsBuyCufChildrenByName(STAGE, superseded);
  // Stays open when this function succeeds: placeNativeOrder ends it by name after creating a bank
  // transfer order.
  const traceId = startRampsBuyCufChildTrace({ name: STAGE, tags: { [PATH]: RAMPS_BUY_CUF_PATH.NATIVE } });
  try {
    if (await flow.checkExistingToken()) {
      const quote = await flow.getBuyQuote(currency, assetId, chainId, paymentMethodId, String(amount));
      // Caught below like a failed request, so the trace ends here too.
      if (!quote) throw new Error(unexpected);
      // Without the await, a rejected promise would skip the catch block and leave the trace open.
      await flow.routeAfterAuthentication(quote, String(amount));
      return;
    }
    // The chosen function is called without its object, so neither one may rely on "this".
    const open = flow.hasAgreedToPolicy ? flow.openEnterEmail : flow.openVerifyIdentity;
    open({ amount: String(amount), currency, assetId, headlessSessionId });
  } catch (error) {
    endRampsBuyCufChildTrace({ id: traceId, data: { [SUCCESS]: false, [REASON]: RAMPS_BUY_CUF_END_REASON.ERROR } });
    const context = { message: 'Failed to route native provider flow' };
    throw new Error(reportRampsError(error, context, unexpected));
  }
}
