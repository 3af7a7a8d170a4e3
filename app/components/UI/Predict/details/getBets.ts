import { type PredictMarketRecord, PredictMarketStatus, type PredictPositionRecord } from '@nembra/predict-controller';
import { MONEY_FLOWS } from '../entry/moneyFlows';
import { type BuyPress, takesBets } from '../entry/useBuyPress';
import { type Choice, getFeaturedChoices } from '../home/choices';

export type MarketActions = {
  market: PredictMarketRecord;
  positions: readonly PredictPositionRecord[];
  onBuyPress?: BuyPress;
};

/** What the buttons at the foot of a market bet on. With many outcomes each has its buttons beside it instead. */
export function getBets(market: PredictMarketRecord): Choice[] {
  if (market.status !== PredictMarketStatus.OPEN) return [];
  return market.game || market.outcomes.filter(takesBets).length === 1 ? getFeaturedChoices(market) : [];
}

/** What was lost can be cleared away by a claim too, but there is nothing in it. */
export const canClaim = ({ positions }: Pick<MarketActions, 'positions'>) =>
  MONEY_FLOWS.claim !== undefined && positions.some(({ claimable, currentValue }) => claimable && currentValue > 0);

/** Whether there is anything to do: an empty foot would only take room. */
export const hasActions = (actions: MarketActions) =>
  canClaim(actions) || (actions.onBuyPress !== undefined && getBets(actions.market).length > 0);
