/*
 * Shows one buy button for each of the first two tokens of an outcome. Live prices are requested
 * by token id, turned into a buy price and used twice: to enable the button and to write its
 * label. Both buttons share one layout decision, so they look alike side by side.
 */
import {
  FontWeight,
  Text,
  type TextColor,
  TextVariant,
  Touchable,
  useTailwind,
  useTextScale,
} from '@nembra/design-system';
import { getPredictBuyPrice, isValidPrice, type PredictOutcome } from '@nembra/predict-controller';
import { View } from 'react-native';
import { type BuyPress, takesBets } from '../entry/useBuyPress';
import { PRICE_BUTTON_LOOKS, toCents } from '../parts/PriceButton';
import { useLiveMarketPrices } from '../queries/useLiveMarketPrices';

/** Longer titles are shown above their price. */
const LONGEST_IN_LINE = 12;

/** The buttons to bet on up or down, with their prices. */
export function MarketDetailsActionBar({ outcome, onBuyPress }: { outcome: PredictOutcome; onBuyPress: BuyPress }) {
  const tw = useTailwind();
  // The order matters: the first token gets the 'yes' look and the second the 'no' look, whatever
  // their titles are.
  const tokens = outcome.tokens.slice(0, 2);
  const { getPrice } = useLiveMarketPrices(tokens.map(({ id }) => id));
  // One long title stacks both buttons. A title of 12 characters still fits in line, one of 13
  // does not. Text enlarged beyond 1.3 times stacks them too.
  const isStacked = useTextScale() > 1.3 || tokens.some(({ title }) => title.length > LONGEST_IN_LINE);
  return (
    <View style={tw('flex-row gap-3')} testID="predict-up-down-actions">
      {tokens.map((token, index) => {
        // While the outcome takes no bets the price is left undefined, which disables the button
        // below.
        const price = takesBets(outcome) ? getPredictBuyPrice(token, getPrice(token.id)) : undefined;
        const { background, color } = PRICE_BUTTON_LOOKS[index === 0 ? 'yes' : 'no'];
        return (
          <Touchable
            key={token.id}
            isDisabled={!isValidPrice(price)}
            onPress={() => onBuyPress(outcome, token)}
            style={tw('min-h-14 flex-1 items-center justify-center rounded-xl px-3', background)}
            pressedStyle={{ opacity: 0.7 }}
            testID={`predict-up-down-buy-${index}`}
          >
            <ActionLabel title={token.title} price={toCents(price)} color={color} isStacked={isStacked} />
          </Touchable>
        );
      })}
    </View>
  );
}

type LabelProps = { title: string; price: string | undefined; color: TextColor; isStacked: boolean };

function ActionLabel({ title, price, color, isStacked }: LabelProps) {
  const tw = useTailwind();
  const look = { variant: TextVariant.BodyMd, fontWeight: FontWeight.Bold, color, style: tw('text-center') } as const;
  // In one line, a missing price is filtered out together with its separator, so the label is just
  // the title.
  if (!isStacked) {
    return (
      <Text {...look} numberOfLines={1}>
        {[title, price].filter(Boolean).join(' • ')}
      </Text>
    );
  }
  // Stacked, the title may take two lines before it is cut off, and the price keeps a line of its
  // own, so a long title cannot push it out.
  return (
    <View style={tw('w-full items-center')}>
      <Text {...look} numberOfLines={2} ellipsizeMode="tail">
        {title}
      </Text>
      {price ? <Text {...look}>{price}</Text> : null}
    </View>
  );
}
