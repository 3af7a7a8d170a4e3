import { QuoteStreamCompleteReason as Reason } from '@nembra/bridge-controller';
import { strings, type TextKey } from '~/locales/i18n';

const KEYS: Record<Reason, TextKey> = {
  [Reason.RETRY]: 'bridge.quote_stream_complete_retry',
  [Reason.AMOUNT_TOO_HIGH]: 'bridge.quote_stream_complete_amount_too_high',
  [Reason.AMOUNT_TOO_LOW]: 'bridge.quote_stream_complete_amount_too_low',
  [Reason.SLIPPAGE_TOO_HIGH]: 'bridge.quote_stream_complete_slippage_too_high',
  [Reason.SLIPPAGE_TOO_LOW]: 'bridge.quote_stream_complete_slippage_too_low',
  [Reason.TOKEN_NOT_SUPPORTED]: 'bridge.quote_stream_complete_token_not_supported',
  [Reason.RWA_GEO_RESTRICTED]: 'bridge.quote_stream_complete_rwa_geo_restricted',
  [Reason.RWA_NATIVE_TOKEN_UNSUPPORTED]: 'bridge.quote_stream_complete_rwa_native_token_unsupported',
  [Reason.RWA_MARKET_UNAVAILABLE]: 'bridge.quote_stream_complete_rwa_market_unavailable',
};

export const getQuoteStreamReasonString = (reason: Reason | undefined): string =>
  strings(KEYS[reason ?? Reason.RETRY] ?? KEYS[Reason.RETRY]);
