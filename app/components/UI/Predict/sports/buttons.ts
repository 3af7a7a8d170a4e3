import {
  findTeam,
  isMoneylineMarketType,
  isValidPrice,
  type MarketPriceUpdate,
  type PredictGame,
  type PredictOutcome,
  type PredictPick,
} from '@nembra/predict-controller';
import { takesBets } from '../entry/useBuyPress';
import type { PriceButtonVariant } from '../parts/PriceButton';
import { getMoneylineButtonEntries, getTokenLabel, sortMoneylineTokensForDisplay } from './moneyline';

export type OutcomeButton = PredictPick & {
  label: string;
  /** Dollars per share; undefined while nothing can be bought. */
  price: number | undefined;
  variant: PriceButtonVariant;
  teamColor?: string;
};
type GetPrice = (tokenId: string) => MarketPriceUpdate | undefined;

/** Markets about the winner of a game, or of a part of it. */
export const isMoneylineLikeMarketType = (type: string | undefined) =>
  isMoneylineMarketType(type) || /moneyline$|to_advance|to_qualify/i.test(type ?? '');

function toButton({ outcome, token }: PredictPick, variant: PriceButtonVariant, getPrice?: GetPrice): OutcomeButton {
  const ask = getPrice?.(token.id)?.bestAsk;
  const price = isValidPrice(ask) ? ask : token.price;
  return { outcome, token, label: getTokenLabel(token), price: takesBets(outcome) ? price : undefined, variant };
}

const withTeamColor = (button: OutcomeButton, game: PredictGame | undefined): OutcomeButton => {
  const color = findTeam(game, button.token.title)?.color;
  return color ? { ...button, teamColor: color } : button;
};

/** The buttons of one outcome. */
export function buildButtons(
  outcome: PredictOutcome,
  game?: PredictGame,
  sportsMarketType = outcome.sportsMarketType,
  getPrice?: GetPrice,
): OutcomeButton[] {
  if (isMoneylineLikeMarketType(sportsMarketType)) {
    return sortMoneylineTokensForDisplay(outcome.tokens, game).map((token) =>
      withTeamColor(toButton({ outcome, token }, 'neutral', getPrice), game),
    );
  }
  return outcome.tokens.map((token) => toButton({ outcome, token }, getVariant(token.title), getPrice));
}

/** The buttons for the results of a game. */
export const buildMoneylineButtons = (
  outcomes: readonly PredictOutcome[],
  game?: PredictGame,
  getPrice?: GetPrice,
): OutcomeButton[] =>
  getMoneylineButtonEntries(outcomes, game).map((entry) => withTeamColor(toButton(entry, 'neutral', getPrice), game));

/** Only "yes" and "no" get the colours of opposites, not teams and totals. */
const getVariant = (title: string): PriceButtonVariant => {
  const answer = title.trim().toLowerCase();
  return answer === 'yes' || answer === 'no' ? answer : 'neutral';
};
