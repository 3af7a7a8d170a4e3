import { isExternalBrowserQuote, type RampsQuote } from '@nembra/ramps-controller';
import { PREFIXES } from '~/constants/deeplinks';
import { getRampCallbackBaseUrl } from './rampCallback';

export const getQuoteBuyUserAgent = ({ providerInfo }: RampsQuote): string | undefined =>
  providerInfo?.features?.buy?.userAgent || undefined;

export const getQuoteProviderName = ({ providerInfo }: RampsQuote): string => providerInfo?.name || 'Provider';

export const getProviderDeeplinkRedirectUrl = (providerCode: string): string =>
  `${PREFIXES.NEMBRA}on-ramp/providers/${providerCode}`;

/** Where a checkout opens, and where it leads back: into the app by its own scheme, or to an address the web view knows. */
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
