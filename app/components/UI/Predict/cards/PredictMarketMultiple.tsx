import { FontWeight, Text, TextVariant, useIsTextEnlarged, useTailwind } from '@nembra/design-system';
import {
  formatPercentage,
  getPredictBuyPrice,
  getPredictMidPrice,
  isValidPrice,
  type PredictMarketRecord,
} from '@nembra/predict-controller';
import { memo } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { takesBets } from '../entry/useBuyPress';
import { formatTraded } from '../parts/formatTraded';
import { PredictPicture } from '../parts/PredictPicture';
import { PriceButton } from '../parts/PriceButton';
import { useLiveMarketPrices } from '../queries/useLiveMarketPrices';
import { CardFrame } from './CardFrame';
import type { PredictMarketCardProps } from './types';
import { useMarketCard } from './useMarketCard';

const SHOWN = 3;
const SHOWN_IN_CAROUSEL = 2;

/** The chance of an outcome, from the price of its first token. */
export function getOutcomePercentage(prices: readonly (number | undefined)[] | undefined): string | undefined {
  const price = prices?.[0];
  return price === 0 || isValidPrice(price) ? formatPercentage(price * 100, { truncate: true }) : undefined;
}

/** The card of a market with several outcomes, each with its own price buttons. */
export const PredictMarketMultiple = memo(function PredictMarketMultiple(props: PredictMarketCardProps) {
  const { market, isCarousel, cardPressDisabled, testID } = props;
  const tw = useTailwind();
  const isStacked = useIsTextEnlarged();
  const { open, press } = useMarketCard(props);
  const { shown, others } = splitOutcomes(market, isCarousel ? SHOWN_IN_CAROUSEL : SHOWN);
  const { getPrice } = useLiveMarketPrices(shown.flatMap(({ tokens }) => tokens.map(({ id }) => id)));
  const width = isCarousel ? 60 : 68;
  return (
    <CardFrame
      label={market.title}
      isCarousel={isCarousel}
      isDisabled={cardPressDisabled}
      onPress={open}
      footer={[formatTraded(market.volume), others > 0 && strings('predict.card.more_outcomes', { count: others })]
        .filter(Boolean)
        .join(' · ')}
      testID={testID}
      head={
        <View style={tw('flex-row items-center gap-3')}>
          <PredictPicture image={market.image} />
          <Text variant={TextVariant.BodyMd} numberOfLines={isStacked ? 4 : 2} style={tw('flex-1 font-medium')}>
            {market.title}
          </Text>
        </View>
      }
    >
      {shown.map((outcome) => {
        const [first] = outcome.tokens;
        return (
          <View key={outcome.id} style={tw('min-h-11 flex-row items-center gap-2', isStacked && 'flex-wrap')}>
            <Text variant={TextVariant.BodyMd} numberOfLines={1} style={tw(isStacked ? 'w-full' : 'flex-1')}>
              {outcome.groupItemTitle || outcome.title}
            </Text>
            <Text variant={TextVariant.BodyMd} fontWeight={FontWeight.Medium}>
              {getOutcomePercentage([getPredictMidPrice(first, first && getPrice(first.id))])}
            </Text>
            {outcome.tokens.slice(0, 2).map((token, index) => (
              <View key={token.id} style={isStacked ? tw('flex-1') : { width }}>
                <PriceButton
                  isSmall
                  label={token.title}
                  accessibilityLabel={`${outcome.groupItemTitle || outcome.title}, ${token.title}`}
                  price={takesBets(outcome) ? getPredictBuyPrice(token, getPrice(token.id)) : undefined}
                  hidesPrice
                  variant={index === 0 ? 'yes' : 'no'}
                  onPress={() => press(outcome, token)}
                  testID={testID && `${testID}-buy-${outcome.id}-${index}`}
                />
              </View>
            ))}
          </View>
        );
      })}
    </CardFrame>
  );
});

/** Outcomes that are already decided are only shown if none are open. */
function splitOutcomes({ outcomes }: PredictMarketRecord, count: number) {
  const open = outcomes.filter(takesBets);
  const all = open.length > 0 ? open : outcomes;
  return { shown: all.slice(0, count), others: Math.max(0, all.length - count) };
}
