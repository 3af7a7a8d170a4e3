import {
  getDisplayedSpreadLine,
  isMoneylineMarketType,
  isSpreadOutcomeType,
  type PredictGame,
  type PredictMarketRecord,
  type PredictOutcome,
  type PredictOutcomeToken,
} from '@nembra/predict-controller';
import { strings } from '~/locales/i18n';
import { AppLogger } from '~/util/logger';
import { humanizePredictFilterId, translateIfPresent } from '../feeds/marketFilters';

/** The title of a group: its translation, or else its key as words. */
export const getOutcomeGroupLabel = (key: string): string =>
  translateIfPresent(`predict.outcome_groups.${key}`) ?? humanizePredictFilterId(key);

/** Types with a number in them have no translation. */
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

/**
 * The title of a subgroup: its own, or else that of its market type. Only the word in "Arsenal Totals" is translated.
 */
export function getSportsMarketTypeLabelForGame(key: string, title?: string, _game?: PredictGame): string {
  const team = key.startsWith('soccer_team_totals-') ? /^(.+) Totals$/.exec(title ?? '')?.[1] : undefined;
  return team ? strings('predict.sports.team_totals', { team }) : (title ?? getSportsMarketTypeLabel(key));
}

const OVER_UNDER = /^(.*\S)\s*:?\s*O\/U\b/;

/** The title of a card, without the line, which its buttons show. */
export function formatOutcomeCardTitle({ groupItemTitle, title }: PredictOutcome): string {
  const text = groupItemTitle || title;
  if (!text.includes('O/U')) return text;
  const subject = OVER_UNDER.exec(text)?.[1]?.replace(/:$/, '').trim();
  if (subject) return subject;
  const end = text.indexOf(': ');
  return end < 0 ? text : text.slice(0, end).trim();
}

/** What a bet is on: "Chelsea +1.5", because with such a handicap it also wins if Chelsea loses by one. */
export function getBetName(outcome: PredictOutcome, { id, title }: PredictOutcomeToken): string {
  const line = isSpreadOutcomeType(outcome.sportsMarketType) ? getDisplayedSpreadLine(outcome) : undefined;
  if (!line) return title;
  const own = outcome.tokens[0]?.id === id ? line : -line;
  return `${title} ${own > 0 ? '+' : ''}${own}`;
}

/** What is bet on, always with the name of the market: "Spread: Arsenal (-1.5)" could be about any game of theirs. */
export function getBetQuestion({ game, title }: PredictMarketRecord, outcome: PredictOutcome): string {
  // "O/U 1.5" alone could be about the goals of a game, those of one half, or corners.
  const isSideBet = game && !isMoneylineMarketType(outcome.sportsMarketType);
  const subject = (isSideBet ? outcome.title : outcome.groupItemTitle) || title;
  return subject.includes(title) ? subject : `${title} · ${subject}`;
}
