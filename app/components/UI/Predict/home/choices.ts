import type { PredictMarketRecord, PredictPick } from '@nembra/predict-controller';
import { buildButtonItems } from '../cards/sportButtons';
import { takesBets } from '../entry/takesBets';
import type { PriceButtonVariant } from '../parts/PriceButton';

export type Choice = PredictPick & { key: string; label: string; variant: PriceButtonVariant; teamColor?: string };

const SHOWN_OUTCOMES = 2;

/** The choices on a featured card: the teams of a game, yes and no, or the likeliest of several outcomes. */
export function getFeaturedChoices({ outcomes, game }: PredictMarketRecord): Choice[] {
  if (game) return buildButtonItems({ outcomes, game }).map((item) => ({ ...item, variant: 'neutral' }));
  const open = outcomes.filter(takesBets);
  const [only] = open;
  // The last open outcome of several, such as the last of several dates, has to be named.
  if (outcomes.length === 1 && only) {
    return only.tokens.slice(0, 2).map((token, index) => ({
      token,
      outcome: only,
      key: token.id,
      label: token.title,
      variant: index === 0 ? 'yes' : 'no',
    }));
  }
  return open.slice(0, SHOWN_OUTCOMES).flatMap((outcome) => {
    const [token] = outcome.tokens;
    if (!token) return [];
    return [{ token, outcome, key: token.id, label: outcome.groupItemTitle || outcome.title, variant: 'neutral' }];
  });
}
