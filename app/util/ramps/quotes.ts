import { isExternalBrowserQuote, type RampsQuote } from '@nembra/ramps-controller';
import { PREFIXES } from '~/constants/deeplinks';
import { getRampCallbackBaseUrl } from './rampCallback';

export const getQuoteBuyUserAgent = ({ providerInfo }: RampsQuote): string | undefined =>
  providerInfo?.features?.buy?.userAgent || undefined;

export const getQuoteProviderName = ({ providerInfo }: RampsQuote): string => providerInfo?.name || 'Provider';

export const getProviderDeeplinkRedirectUrl = (providerCode: string): string =>
  `${PREFIXES.NEMBRA}on-ramp/providers/${providerCode}`;

/**
 * Whether a checkout opens in the phone's browser, and its redirect URL: a deep link for the browser, or an address
 * that the web view recognises.
 */
export function getWidgetRedirectConfig(
  quote: RampsQuote,
  providerCode: string,
  forcesBrowser = false,
): { useExternalBrowser: boolean; redirectUrl: string } {
  const useExternalBrowser = forcesBrowser || isExternalBrowserQuote(quote);
  const redirectUrl = useExternalBrowser ? getProviderDeeplinkRedirectUrl(providerCode) : getRampCallbackBaseUrl();
  return { useExternalBrowser, redirectUrl };
}

export function buildQuoteWithRedirectUrl(quote: RampsQuote, redirectUrl: string): RampsQuote {
  if (!quote.quote.buyURL) return quote;
  const url = new URL(quote.quote.buyURL);
  url.searchParams.set('redirectUrl', redirectUrl);
  return { ...quote, quote: { ...quote.quote, buyURL: url.href } };
}

export function getCheckoutContext(
  token: { chainId?: string } | null | undefined,
  walletAddress: string | null | undefined,
  orderId: string | null | undefined,
): { network: string; effectiveWallet: string; effectiveOrderId: string | null } {
  const chainId = token?.chainId ?? '';
  return {
    network: chainId.includes(':') ? (chainId.split(':')[1] ?? '') : chainId,
    effectiveWallet: walletAddress ?? '',
    effectiveOrderId: orderId?.trim() || null,
  };
}
