import { memo } from 'react';
import { PredictMarketMultiple } from './PredictMarketMultiple';
import { PredictMarketSingle } from './PredictMarketSingle';
import { SportMarketCard } from './SportMarketCard';
import type { PredictMarketCardProps } from './types';

/** A market in a list, drawn as its kind wants it. */
export const PredictMarketCard = memo(function PredictMarketCard(props: PredictMarketCardProps) {
  const { game, outcomes } = props.market;
  if (game) return <SportMarketCard {...props} game={game} />;
  return outcomes.length > 1 ? <PredictMarketMultiple {...props} /> : <PredictMarketSingle {...props} />;
});
