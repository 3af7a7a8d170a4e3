import { isObject } from '@nembra/primitives';
import { strings } from '~/locales/i18n';

type Fee = number | string | undefined;

/** The playground gets quotes of unknown form, so their fields are read with care. */
export function readQuoteProvider(quote: unknown): string {
  const provider = isObject(quote) ? quote.provider : undefined;
  if (typeof provider === 'string') return provider;
  if (isObject(provider) && typeof provider.name === 'string') return provider.name;
  return strings('app_settings.fiat_on_ramp.headless_playground.quote_unknown_provider');
}

export function readQuoteTags(quote: unknown): { isBestRate?: boolean; isMostReliable?: boolean } {
  const { tags } = readMetadata(quote);
  if (!isObject(tags)) return {};
  const { isBestRate, isMostReliable } = tags;
  return {
    ...(typeof isBestRate === 'boolean' && { isBestRate }),
    ...(typeof isMostReliable === 'boolean' && { isMostReliable }),
  };
}

export function readQuoteReliability(quote: unknown): number | undefined {
  const { reliability } = readMetadata(quote);
  return typeof reliability === 'number' && Number.isFinite(reliability) ? reliability : undefined;
}

const readMetadata = (quote: unknown): Record<string, unknown> =>
  isObject(quote) && isObject(quote.metadata) ? quote.metadata : {};

export function formatFees(
  { total, network, provider }: { total?: Fee; network?: Fee; provider?: Fee },
  currency?: string,
): string {
  const write = (fee: Fee) => `${fee ?? 0}${currency ? ` ${currency}` : ''}`;
  const base =
    total === undefined
      ? write(network)
      : strings('app_settings.fiat_on_ramp.headless_playground.quote_fees_total', { total: write(total) });
  if (network === undefined && provider === undefined) return base;
  const parts = { network: write(network), provider: write(provider) };
  return `${base} ${strings('app_settings.fiat_on_ramp.headless_playground.quote_fees_breakdown', parts)}`;
}
