import { type PredictMarketRecord, PredictMarketStatus, type PredictPositionRecord } from '@nembra/predict-controller';
import { MONEY_FLOWS } from '../entry/moneyFlows';
import type { BuyPress } from '../entry/useBuyPress';
import { type Choice, getFeaturedChoices } from '../home/choices';
import { roundFunds } from '../parts/formatFunds';

export type MarketActions = {
  market: PredictMarketRecord;
  positions: readonly PredictPositionRecord[];
  onBuyPress?: BuyPress;
};

/**
 * The bets behind the buttons at the bottom of a market's screen. Except in games, a market with several outcomes has
 * none there, because each outcome has its own buttons.
 */
export function getBets(market: PredictMarketRecord): Choice[] {
  if (market.status !== PredictMarketStatus.OPEN) return [];
  return market.game || market.outcomes.length === 1 ? getFeaturedChoices(market) : [];
}

/** Lost positions, and what a sale has left over, can be claimed too, but pay nothing or less than a cent. */
export const canClaim = ({ positions }: Pick<MarketActions, 'positions'>) =>
  MONEY_FLOWS.claim !== undefined &&
  positions.some(({ claimable, currentValue }) => claimable && roundFunds(currentValue) > 0);

/** Whether there are any buttons; otherwise the space for them is not reserved. */
export const hasActions = (actions: MarketActions) =>
  canClaim(actions) || (actions.onBuyPress !== undefined && getBets(actions.market).length > 0);
