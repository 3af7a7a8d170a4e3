import { Text, TextVariant, useTailwind } from '@nembra/design-system';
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

/** A market with one question. */
export const PredictMarketSingle = memo(function PredictMarketSingle(props: PredictMarketCardProps) {
  const { market, isCarousel, cardPressDisabled, testID } = props;
  const tw = useTailwind();
  const { open, press } = useMarketCard(props);
  const outcome = getShownOutcome(market);
  const tokens = outcome?.tokens.slice(0, 2) ?? [];
  const { getPrice } = useLiveMarketPrices(tokens.map(({ id }) => id));
  const isOpen = outcome !== undefined && takesBets(outcome);
  return (
    <CardFrame
      label={market.title}
      isCarousel={isCarousel}
      isDisabled={cardPressDisabled}
      onPress={open}
      footer={formatTraded(market.volume)}
      testID={testID}
      head={
        <View style={tw('flex-row items-start gap-3')}>
          <PredictPicture image={market.image || outcome?.image} />
          <Text variant={TextVariant.BodyMd} numberOfLines={3} style={tw('flex-1 font-medium')}>
            {market.title}
          </Text>
          <YesPercentageGauge price={getPredictMidPrice(tokens[0], tokens[0] && getPrice(tokens[0].id))} />
        </View>
      }
    >
      <View style={tw('flex-row justify-between')}>
        {tokens.map((token, index) => (
          <View key={token.id} style={{ width: '48.5%' }}>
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
