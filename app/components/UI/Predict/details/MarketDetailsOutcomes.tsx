import { FontWeight, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import {
  formatPercentage,
  getPredictBuyPrice,
  getPredictMidPrice,
  isValidPrice,
  OPEN_PREDICT_OUTCOME_STATUS,
  type PredictMarketRecord,
  type PredictOutcome,
} from '@nembra/predict-controller';
import { memo } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { type BuyPress, takesBets } from '../entry/useBuyPress';
import { formatTraded } from '../parts/formatTraded';
import { PredictPicture } from '../parts/PredictPicture';
import { PriceButton } from '../parts/PriceButton';
import { useLiveMarketPrices } from '../queries/useLiveMarketPrices';
import { getWinner } from './getWinner';

type Props = { market: PredictMarketRecord; onBuyPress?: BuyPress };

/** All open outcomes, followed by the decided ones. */
export function MarketDetailsOutcomes({ market: { outcomes }, onBuyPress }: Props) {
  const tw = useTailwind();
  const isOpen = ({ status }: PredictOutcome) => status === OPEN_PREDICT_OUTCOME_STATUS;
  return (
    <View style={tw('pt-4')}>
      {[...outcomes.filter(isOpen), ...outcomes.filter((outcome) => !isOpen(outcome))].map((outcome) => (
        <PredictMarketOutcome
          key={outcome.id}
          outcome={outcome}
          isOnly={outcomes.length === 1}
          onBuyPress={onBuyPress}
        />
      ))}
    </View>
  );
}

/** One outcome of a market. */
export const PredictMarketOutcome = memo(function PredictMarketOutcome({
  outcome,
  isOnly,
  onBuyPress,
}: {
  outcome: PredictOutcome;
  /** True if this is the only outcome, whose question is the screen's title, and whose bets are at its bottom. */
  isOnly?: boolean;
  onBuyPress?: BuyPress;
}) {
  const tw = useTailwind();
  const tokens = outcome.tokens.slice(0, 2);
  const [first] = tokens;
  const { getPrice } = useLiveMarketPrices(tokens.map(({ id }) => id));
  const isOpen = takesBets(outcome);
  const chance = getPredictMidPrice(first, first && getPrice(first.id));
  return (
    <View style={tw('mb-4 rounded-2xl bg-section p-4')} testID={`predict-outcome-${outcome.id}`}>
      <View style={tw('flex-row items-center gap-3')}>
        {isOnly ? null : <PredictPicture image={outcome.image} />}
        <View style={tw('flex-1')}>
          <Text variant={TextVariant.BodyMd} fontWeight={FontWeight.Medium} numberOfLines={2}>
            {isOnly && first
              ? isOpen
                ? strings('predict.market_details.chance_of', { outcome: first.title })
                : strings('predict.market_details.result')
              : outcome.groupItemTitle || outcome.title}
          </Text>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {formatTraded(outcome.volume)}
          </Text>
        </View>
        <Text variant={TextVariant.HeadingSm}>
          {isOpen
            ? isValidPrice(chance) && formatPercentage(chance * 100, { truncate: true })
            : (getWinner(outcome)?.title ?? strings('predict.market_details.closed'))}
        </Text>
      </View>
      {isOpen && !(isOnly && onBuyPress) ? (
        <View style={tw('mt-4 flex-row justify-between')}>
          {tokens.map((token, index) => (
            <View key={token.id} style={{ width: '48%' }}>
              <PriceButton
                label={token.title}
                price={getPredictBuyPrice(token, getPrice(token.id))}
                variant={index === 0 ? 'yes' : 'no'}
                onPress={onBuyPress && (() => onBuyPress(outcome, token))}
                testID={`predict-outcome-${outcome.id}-buy-${index}`}
              />
            </View>
          ))}
        </View>
      ) : null}
    </View>
  );
});
