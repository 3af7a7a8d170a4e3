import { tryParseUrl } from '@nembra/primitives';
/** Removes a URL's query and fragment, which can contain order ids, wallet addresses and access tokens. */
export function redactUrlForAnalytics(url: string): string {
  const parsed = tryParseUrl(url);
  if (!parsed) return url;
  // A URL with an app's own scheme has the origin "null".
  return parsed.origin === 'null'
    ? `${parsed.protocol}//${parsed.host}${parsed.pathname}`
    : parsed.origin + parsed.pathname;
}

export const extractHostname = (url: string): string | undefined => tryParseUrl(url)?.hostname || undefined;

type CheckoutContext = {
  checkoutSessionId: string;
  providerName?: string;
  rampType?: string;
  rampSurface?: string;
  region?: string;
};

export const buildBaseProps = ({
  checkoutSessionId,
  providerName,
  rampType = 'UNIFIED_BUY_2',
  rampSurface,
  region,
}: CheckoutContext) => ({
  checkout_session_id: checkoutSessionId,
  location: 'Checkout',
  ramp_type: rampType,
  ramp_surface: rampSurface,
  region,
  provider_name: providerName,
});
