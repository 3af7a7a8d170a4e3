import { PredictEventValues, type PredictMarketRecord } from '@nembra/predict-controller';
import type { ComponentProps } from 'react';
import { PredictMarketCard, PredictMarketCardSkeleton, PredictMarketRow } from '~/components/UI/Predict';

const entryPoint = PredictEventValues.ENTRY_POINT.EXPLORE;

type CardProps = ComponentProps<typeof PredictMarketCard>;
type CarouselProps = { market: PredictMarketRecord; testIdPrefix?: string } & Pick<
  CardProps,
  'onCardPress' | 'onBuyButtonPress'
>;

export function PredictionCarouselRowItem({ market, testIdPrefix, onCardPress, onBuyButtonPress }: CarouselProps) {
  return (
    <PredictMarketCard
      market={market}
      isCarousel
      entryPoint={entryPoint}
      testID={testIdPrefix && `${testIdPrefix}-${market.id}`}
      onCardPress={onCardPress}
      onBuyButtonPress={onBuyButtonPress}
    />
  );
}

export const PredictionSearchRowItem = ({ market }: { market: PredictMarketRecord }) => (
  <PredictMarketRow market={market} entryPoint={entryPoint} />
);

export const PredictionsSkeleton = () => <PredictMarketCardSkeleton isCarousel />;
