import type { PredictFilterOption, PredictMarketRecord } from '@nembra/predict-controller';
import { strings, type TextKey } from '~/locales/i18n';

/** The start of a text that is missing in all languages. */
export const MISSING_TRANSLATION_PREFIX = '[missing';

export const isMissingTranslation = (text: string, key: string) =>
  text === key || text.startsWith(MISSING_TRANSLATION_PREFIX);

/** For keys from outside, which may not exist. */
export function translateIfPresent(key: string): string | undefined {
  const text = strings(key as TextKey);
  return isMissingTranslation(text, key) ? undefined : text;
}

/** Whether a market does not belong to another one. */
export const isStandaloneMarket = ({ parentMarketId }: Pick<PredictMarketRecord, 'parentMarketId'>) =>
  String(parentMarketId ?? '').trim() === '';

export const filterStandaloneMarkets = (markets: readonly PredictMarketRecord[]) => markets.filter(isStandaloneMarket);

/** Whether a market would be shown as the game that it belongs to. */
export const looksLikeItsParent = (market: Pick<PredictMarketRecord, 'game' | 'parentMarketId'>) =>
  market.game !== undefined && !isStandaloneMarket(market);

const UP_OR_DOWN = /-up-or-down-/;

/** Whether a market is about the price of a coin after a short period. */
export const isCryptoUpDown = ({ series }: Pick<PredictMarketRecord, 'series'>) =>
  UP_OR_DOWN.test(series[0]?.slug ?? '');

/** Keeps only the first market of each "up or down" series. */
export function deduplicateSeriesMarkets(markets: readonly PredictMarketRecord[]): PredictMarketRecord[] {
  const seen = new Set<string | undefined>();
  return markets.filter((market) => {
    if (!isCryptoUpDown(market)) return true;
    const slug = market.series[0]?.slug;
    if (seen.has(slug)) return false;
    seen.add(slug);
    return true;
  });
}

export const humanizePredictFilterId = (id: string) =>
  id
    .split(/[-_]+/)
    .filter(Boolean)
    .map((piece) => piece.charAt(0).toUpperCase() + piece.slice(1))
    .join(' ');

export const resolvePredictFilterLabel = ({
  id,
  titleKey,
  label,
}: Pick<PredictFilterOption, 'id'> & { titleKey?: string; label?: string }): string =>
  (titleKey && translateIfPresent(titleKey)) || label?.trim() || humanizePredictFilterId(id);
