import type { PredictFilterOption, PredictMarketRecord } from '@nembra/predict-controller';
import { strings, type TextKey } from '~/locales/i18n';

/** The mark of a text that no locale has. */
export const MISSING_TRANSLATION_PREFIX = '[missing';

export const isMissingTranslation = (text: string, key: string) =>
  text === key || text.startsWith(MISSING_TRANSLATION_PREFIX);

/** For keys that come from outside, which may name no text. */
export function translateIfPresent(key: string): string | undefined {
  const text = strings(key as TextKey);
  return isMissingTranslation(text, key) ? undefined : text;
}

/** Whether a market is no part of another's. */
export const isStandaloneMarket = ({ parentMarketId }: Pick<PredictMarketRecord, 'parentMarketId'>) =>
  String(parentMarketId ?? '').trim() === '';

export const filterStandaloneMarkets = (markets: readonly PredictMarketRecord[]) => markets.filter(isStandaloneMarket);

/** Whether a market would be drawn as the game that it is a part of. */
export const looksLikeItsParent = (market: Pick<PredictMarketRecord, 'game' | 'parentMarketId'>) =>
  market.game !== undefined && !isStandaloneMarket(market);

const UP_OR_DOWN = /-up-or-down-/;

/** Whether a market asks where a coin will stand at the end of a few minutes. */
export const isCryptoUpDown = ({ series }: Pick<PredictMarketRecord, 'series'>) =>
  UP_OR_DOWN.test(series[0]?.slug ?? '');

/** Of a series that goes on for ever, the first market alone. */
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
