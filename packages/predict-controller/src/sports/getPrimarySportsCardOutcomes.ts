import type { PredictOutcome } from '../types/market';
import { isMoneylineMarketType } from './marketTypes';

/** The outcomes on a game's card: who wins. Returns the same array if there is nothing to leave out. */
export function getPrimarySportsCardOutcomes(outcomes: PredictOutcome[], league?: string): PredictOutcome[] {
  if (league === undefined) return outcomes;
  const winners = outcomes.filter(({ sportsMarketType }) => isMoneylineMarketType(sportsMarketType));
  return winners.length === 0 || winners.length === outcomes.length ? outcomes : winners;
}
