import { memo } from 'react';
import { PredictCryptoUpDownMarketCard } from '../upDown/card/PredictCryptoUpDownMarketCard';
import { getStretch } from '../upDown/stretch';
import { PredictMarketMultiple } from './PredictMarketMultiple';
import { PredictMarketSingle } from './PredictMarketSingle';
import { SportMarketCard } from './SportMarketCard';
import type { PredictMarketCardProps } from './types';

/** Shows a market in a list, with the card for its kind. */
export const PredictMarketCard = memo(function PredictMarketCard(props: PredictMarketCardProps) {
  const { game, outcomes } = props.market;
  const stretch = getStretch(props.market);
  if (stretch) return <PredictCryptoUpDownMarketCard {...props} stretch={stretch} />;
  if (game) return <SportMarketCard {...props} game={game} />;
  return outcomes.length > 1 ? <PredictMarketMultiple {...props} /> : <PredictMarketSingle {...props} />;
});
