import { Text, TextColor, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import { formatTokenQuantity } from '@nembra/primitives';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { AmountFigure } from '~/components/UI/AmountEntry';
import type { LatestBalance } from '~/hooks/useLatestBalance';
import { locale, strings } from '~/locales/i18n';
import { selectDestToken, selectSourceToken } from '~/selectors/bridge';
import { useTokenFiatRate } from '../inputs/useTokenFiatRate';
import { useLatestSourceBalance } from '../market/BridgeMarketView';
import { BridgeQuoteDataProvider } from '../quote/BridgeQuoteDataProvider';
import { OrderTabFrame } from './OrderTabFrame';

const PRICE_DECIMALS = 8;

export function BridgeLimitOrderView() {
  const latestSourceBalance = useLatestSourceBalance();
  return (
    <BridgeQuoteDataProvider latestSourceAtomicBalance={latestSourceBalance?.atomicBalance}>
      <LimitOrderContent latestSourceBalance={latestSourceBalance} />
    </BridgeQuoteDataProvider>
  );
}

function LimitOrderContent({ latestSourceBalance }: { latestSourceBalance: LatestBalance | undefined }) {
  const tw = useTailwind();
  const [sourceToken, destToken] = [useSelector(selectSourceToken), useSelector(selectDestToken)];
  const [sourceRate, destRate] = [useTokenFiatRate(sourceToken), useTokenFiatRate(destToken)];
  const [price, setPrice] = useState('');
  const [isTypingPrice, setIsTypingPrice] = useState(false);
  const marketPrice = sourceRate && destRate ? formatTokenQuantity(sourceRate / destRate, locale) : undefined;
  return (
    <OrderTabFrame
      latestSourceBalance={latestSourceBalance}
      keypad={isTypingPrice ? { value: price, decimals: PRICE_DECIMALS, onChange: setPrice } : undefined}
      onPressAmount={() => setIsTypingPrice(false)}
    >
      <Touchable
        onPress={() => setIsTypingPrice(true)}
        style={tw('rounded-xl bg-section px-4 py-3')}
        pressedStyle={tw('bg-muted-pressed')}
      >
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {strings('bridge.limit.price', { source: sourceToken?.symbol ?? '' })}
        </Text>
        <AmountFigure text={price} unit={destToken?.symbol} hasCaret={isTypingPrice} testID="bridge-limit-price" />
        {marketPrice ? (
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {strings('bridge.limit.market_price', { price: marketPrice, dest: destToken?.symbol ?? '' })}
          </Text>
        ) : null}
      </Touchable>
    </OrderTabFrame>
  );
}
