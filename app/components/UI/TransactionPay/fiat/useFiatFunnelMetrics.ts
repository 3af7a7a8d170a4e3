/*
 * Reports how a fiat payment moves from an entered amount to a quote or a failure, for transaction
 * types that have a ramp surface. Three effects each watch a few plain values, while their effect
 * events read everything else from the latest render, so a change in region or quote details alone
 * sends nothing. The quote and error effects also compare text keys with those in a shared ref,
 * which filters out repeats.
 */
import { useEffect, useEffectEvent, useRef } from 'react';
import { useSelector } from 'react-redux';
import { trackEvent } from '~/core/Ramps';
import { useConfirmationContext, useTransactionMetadataRequest } from '~/screens/Confirmations';
import { selectUserRegion } from '~/selectors/rampsController';
import { useTransactionPayFiatPayment } from '../state/payData';
import { getFiatFunnelRampSurface } from './getFiatFunnelRampSurface';
import { FUNNEL } from './useFiatPaymentSelectorMetrics';
import { useRampsQuoteOfPayment } from './useRampsQuoteOfPayment';

/** Tracks the purchase quotes shown for a payment, and the reason if there were none. */
export function useFiatFunnelMetrics(): void {
  const rampSurface = getFiatFunnelRampSurface(useTransactionMetadataRequest()?.type);
  const region = useSelector(selectUserRegion)?.regionCode ?? '';
  const { amountFiat, selectedPaymentMethodId = '' } = useTransactionPayFiatPayment() ?? {};
  const { headlessBuyError } = useConfirmationContext();
  const purchase = useRampsQuoteOfPayment();
  const { provider, quote } = purchase?.rampsQuote ?? {};
  const amount = toNumber(amountFiat);
  // Holds the keys of the last quote and error handled. As a ref, it outlasts renders without
  // causing one.
  const sent = useRef<{ quote?: string; error?: string }>({});
  const common = {
    ...FUNNEL,
    ramp_surface: rampSurface,
    region,
    currency_source: 'USD',
    currency_destination: purchase?.assetId ?? '',
  };

  // A quote that arrives after the amount does not send this again, so amount_destination is 0 if
  // none was there yet.
  const propose = useEffectEvent(() => {
    if (!rampSurface || !(amount > 0)) return;
    trackEvent('RAMPS_ORDER_PROPOSED', {
      ...common,
      amount_source: amount,
      amount_destination: toNumber(quote?.amountOut),
      payment_method_id: selectedPaymentMethodId,
      chain_id: purchase?.chainId,
      is_authenticated: false,
    });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: another amount or method counts as another proposal
  useEffect(() => propose(), [rampSurface, amount, selectedPaymentMethodId]);

  // Provider "a" with 100 in and 98 out gives "a:100:98", so a refreshed quote with the same
  // figures counts as the same one.
  const quoteKey = quote && [provider, quote.amountIn, quote.amountOut].map((part) => part ?? '').join(':');
  const select = useEffectEvent(() => {
    // The stored key is kept while there is no quote, so the same quote coming back after a reload
    // is not reported twice.
    if (!rampSurface || !quote || sent.current.quote === quoteKey) return;
    sent.current.quote = quoteKey;
    trackEvent('RAMPS_ORDER_SELECTED', {
      ...common,
      amount_source: toNumber(quote.amountIn),
      amount_destination: toNumber(quote.amountOut),
      exchange_rate: toExchangeRate(quote),
      total_fee: toNumber(quote.totalFees),
      gas_fee: toNumber(quote.networkFee),
      processing_fee: toNumber(quote.providerFee),
      payment_method_id: quote.paymentMethod || selectedPaymentMethodId,
      chain_id: purchase?.chainId,
    });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key changes with the quote
  useEffect(() => select(), [rampSurface, quoteKey]);

  // The same message for another amount or method makes a new key and counts as a new failure.
  const errorKey = headlessBuyError && [headlessBuyError, amountFiat, selectedPaymentMethodId].join(':');
  const fail = useEffectEvent(() => {
    if (rampSurface && errorKey && sent.current.error !== errorKey) {
      trackEvent('RAMPS_QUOTE_ERROR', {
        ...common,
        error_message: headlessBuyError,
        amount,
        payment_method_id: selectedPaymentMethodId,
      });
    }
    // This runs without an error too and then clears the key, so the same failure is reported
    // again if it returns.
    sent.current.error = errorKey;
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key changes with the failure
  useEffect(() => fail(), [rampSurface, errorKey]);
}

type Figure = number | string | undefined;

/** Anything that is not a number counts as zero. */
export const toNumber = (value: Figure): number => Number(value || 0) || 0;

/**
 * Dollars paid per unit received, after fees: 103 in, 3 in fees and 50 out give (103 - 3) / 50 =
 * 2. With nothing received the rate is 0, which avoids dividing by zero.
 */
export function toExchangeRate(quote: { amountIn?: Figure; amountOut?: Figure; totalFees?: Figure }): number {
  const received = toNumber(quote.amountOut);
  return received > 0 ? (toNumber(quote.amountIn) - toNumber(quote.totalFees)) / received : 0;
}
