import { tryParseUrl } from '@nembra/primitives';
/** An address without its query and fragment, which carry orders, wallets and tokens. */
export function redactUrlForAnalytics(url: string): string {
  const parsed = tryParseUrl(url);
  if (!parsed) return url;
  // An app's own scheme has no origin of its own.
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

/** What every event of a checkout carries. */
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
