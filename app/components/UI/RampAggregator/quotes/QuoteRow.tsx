import { Box, KeyValueRow, ListItem, Tag, useTailwind } from '@nembra/design-system';
import type { Quote } from '@nembra/on-ramp-sdk';
import { BigNumber } from 'bignumber.js';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withDelay, withTiming } from 'react-native-reanimated';
import { locale, strings } from '~/locales/i18n';
import { formatAmountMaxPrecision, formatFiat } from '~/util/amounts';
import { QuoteSelectors } from '../testIds';

const ROW_ANIMATION = { duration: 250 };
const FADE_DELAY_MS = 10;

type QuoteRowProps = {
  quote: Quote;
  /** The unit of the received amount: a currency for a sale. */
  isBuy: boolean;
  symbol: string;
  currency: string;
  isRecommended: boolean;
  isHighlighted: boolean;
  isUsedBefore: boolean;
  onPress(): void;
};

/** One provider's quote. The selected one also shows its fees. */
export function QuoteRow({ quote, isBuy, symbol, currency, isHighlighted, onPress, ...marks }: QuoteRowProps) {
  const { amountOut, amountOutInFiat, extraFee, isCustomAction, networkFee, provider, providerFee } = quote;
  const name = provider.name ?? provider.id;
  const money = (amount: BigNumber.Value) => formatFiat(new BigNumber(amount), currency, 2);
  const arrives = isBuy ? `${formatAmountMaxPrecision(locale, String(amountOut))} ${symbol}` : money(amountOut);
  const fees = [networkFee, providerFee, extraFee].reduce<BigNumber>((sum, fee) => sum.plus(fee ?? 0), ZERO);
  const tag = marks.isUsedBefore ? 'used_before' : marks.isRecommended ? 'recommended_quote' : undefined;
  const titleEndAccessory = tag ? <Tag>{strings(`fiat_on_ramp_aggregator.${tag}`)}</Tag> : undefined;
  if (isCustomAction) {
    const description = strings('fiat_on_ramp_aggregator.price_on_page');
    return <ListItem {...{ title: name, titleEndAccessory, description, onPress }} isSelected={isHighlighted} />;
  }
  return (
    <Box>
      <ListItem
        title={name}
        titleEndAccessory={titleEndAccessory}
        description={strings('fiat_on_ramp_aggregator.fee', { amount: money(fees) })}
        value={arrives}
        valueProps={{ testID: QuoteSelectors.QUOTE_AMOUNT_LABEL }}
        subvalue={isBuy && amountOutInFiat ? money(amountOutInFiat) : undefined}
        isSelected={isHighlighted}
        onPress={onPress}
      />
      <Details isOpen={isHighlighted}>
        <KeyValueRow
          variant="input"
          keyLabel={strings('fiat_on_ramp_aggregator.provider_fee')}
          value={money(providerFee ?? 0)}
        />
        <KeyValueRow
          variant="input"
          keyLabel={strings('fiat_on_ramp_aggregator.network_fee')}
          value={money(networkFee ?? 0)}
        />
      </Details>
    </Box>
  );
}

const ZERO = new BigNumber(0);

/** Expands to the height of its content, once that has been measured. */
export function Details({ isOpen, children }: { isOpen: boolean; children: ReactNode }) {
  const tw = useTailwind();
  const height = useSharedValue(0);
  const frame = useAnimatedStyle(
    () =>
      height.value === 0
        ? {}
        : {
            height: withTiming(isOpen ? height.value : 0, ROW_ANIMATION),
            opacity: isOpen ? withTiming(1, ROW_ANIMATION) : withTiming(0),
          },
    [isOpen],
  );
  const content = useAnimatedStyle(() => ({
    opacity: height.value === 0 ? 0 : withDelay(FADE_DELAY_MS, withTiming(1)),
  }));
  return (
    <Animated.View aria-hidden={!isOpen} style={[tw('overflow-hidden'), frame]}>
      <Animated.View style={content}>
        <View
          style={tw('pb-3')}
          onLayout={({ nativeEvent }) => {
            height.value = nativeEvent.layout.height;
          }}
        >
          {children}
        </View>
      </Animated.View>
    </Animated.View>
  );
}
