import type { PredictGame, PredictOutcome } from '@nembra/predict-controller';
import { AppLogger } from '~/util/logger';
import { humanizePredictFilterId, translateIfPresent } from '../feeds/marketFilters';

/** The heading of a group: its text, else its key as words. */
export const getOutcomeGroupLabel = (key: string): string =>
  translateIfPresent(`predict.outcome_groups.${key}`) ?? humanizePredictFilterId(key);

/** Those that carry a number have no text of their own. */
const DYNAMIC_TYPE = /\d/;

const isDynamicSportsMarketTypeKey = (type: string) => DYNAMIC_TYPE.test(type);
const getSportsMarketTypeTranslationKey = (type: string) => type.toLowerCase();

export function getTranslatedSportsMarketTypeLabel(type: string): string | undefined {
  const key = `predict.sports_market_types.${getSportsMarketTypeTranslationKey(type)}`;
  const label = translateIfPresent(key);
  if (!label && !isDynamicSportsMarketTypeKey(type))
    AppLogger.log('A kind of sports market has no text', { key, type });
  return label;
}

export const getSportsMarketTypeLabel = (type: string): string =>
  getTranslatedSportsMarketTypeLabel(type) ?? humanizePredictFilterId(type);

/** The heading of a group inside another; one with a title of its own is named by it. */
export const getSportsMarketTypeLabelForGame = (key: string, title?: string, _game?: PredictGame): string =>
  title ?? getSportsMarketTypeLabel(key);

const OVER_UNDER = /^(.*\S)\s*:?\s*O\/U\b/;

/** What a card is about, without the line that its buttons name. */
export function formatOutcomeCardTitle({ groupItemTitle, title }: PredictOutcome): string {
  const text = groupItemTitle || title;
  if (!text.includes('O/U')) return text;
  const subject = OVER_UNDER.exec(text)?.[1]?.replace(/:$/, '').trim();
  if (subject) return subject;
  const end = text.indexOf(': ');
  return end < 0 ? text : text.slice(0, end).trim();
}
