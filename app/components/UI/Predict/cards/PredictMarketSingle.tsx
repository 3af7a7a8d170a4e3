import { Text, TextVariant, useIsTextEnlarged, useTailwind } from '@nembra/design-system';
import { getPredictBuyPrice, getPredictMidPrice, type PredictMarketRecord } from '@nembra/predict-controller';
import { memo } from 'react';
import { View } from 'react-native';
import { takesBets } from '../entry/useBuyPress';
import { YesPercentageGauge } from '../parts/ChanceGauge';
import { formatTraded } from '../parts/formatTraded';
import { PredictPicture } from '../parts/PredictPicture';
import { PriceButton } from '../parts/PriceButton';
import { useLiveMarketPrices } from '../queries/useLiveMarketPrices';
import { CardFrame } from './CardFrame';
import type { PredictMarketCardProps } from './types';
import { useMarketCard } from './useMarketCard';

/** The card of a market with one question. */
export const PredictMarketSingle = memo(function PredictMarketSingle(props: PredictMarketCardProps) {
  const { market, isCarousel, cardPressDisabled, testID } = props;
  const tw = useTailwind();
  const isEnlarged = useIsTextEnlarged();
  const isStacked = isEnlarged && isCarousel;
  const { open, press } = useMarketCard(props);
  const outcome = getShownOutcome(market);
  const tokens = outcome?.tokens.slice(0, 2) ?? [];
  const { getPrice } = useLiveMarketPrices(tokens.map(({ id }) => id));
  const isOpen = outcome !== undefined && takesBets(outcome);
  const gauge = <YesPercentageGauge price={getPredictMidPrice(tokens[0], tokens[0] && getPrice(tokens[0].id))} />;
  return (
    <CardFrame
      label={market.title}
      isCarousel={isCarousel}
      isDisabled={cardPressDisabled}
      onPress={open}
      footer={formatTraded(market.volume)}
      testID={testID}
      head={
        <>
          <View style={tw('flex-row items-start gap-3')}>
            <PredictPicture image={market.image || outcome?.image} />
            <Text variant={TextVariant.BodyMd} numberOfLines={isEnlarged ? 4 : 3} style={tw('flex-1 font-medium')}>
              {market.title}
            </Text>
            {isEnlarged ? null : gauge}
          </View>
          {isEnlarged ? <View style={tw('flex-row')}>{gauge}</View> : null}
        </>
      }
    >
      <View style={tw(isStacked ? 'gap-2' : 'flex-row justify-between')}>
        {tokens.map((token, index) => (
          <View key={token.id} style={{ width: isStacked ? '100%' : '48.5%' }}>
            <PriceButton
              label={token.title}
              price={isOpen ? getPredictBuyPrice(token, getPrice(token.id)) : undefined}
              variant={index === 0 ? 'yes' : 'no'}
              onPress={() => outcome && press(outcome, token)}
              testID={testID && `${testID}-buy-${index}`}
            />
          </View>
        ))}
      </View>
    </CardFrame>
  );
});

const getShownOutcome = ({ outcomes }: PredictMarketRecord) => outcomes.find(takesBets) ?? outcomes[0];
