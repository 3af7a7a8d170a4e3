import { BannerAlert, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { useDispatch, useSelector } from 'react-redux';
import { setSourceAmount } from '~/actions/bridge';
import { Keypad } from '~/components/UI/AmountEntry';
import type { LatestBalance } from '~/hooks/useLatestBalance';
import { strings } from '~/locales/i18n';
import { selectSourceAmount, selectSourceToken } from '~/selectors/bridge';
import { HardwareWalletUnsupportedBanner } from '../banners/securityBanners';
import { SwapsInputs } from '../inputs/SwapsInputs';
import { useDefaultSlippage } from '../inputs/useDefaultSlippage';
import { useSwapFiatToggle } from '../inputs/useSwapFiatToggle';
import { useTokenFiatRate } from '../inputs/useTokenFiatRate';
import { OrdersTabKey, OrdersTabs } from './OrdersTabs';

type OrderTabFrameProps = {
  latestSourceBalance: LatestBalance | undefined;
  /** The additional inputs of this kind of order. */
  children: ReactNode;
  /** Connects the keypad to another field. */
  keypad?: { value: string; decimals: number; onChange(value: string): void };
  onPressAmount?(): void;
};

/**
 * The inputs of an order, and the list of orders. There is no service for such orders yet, so they cannot be confirmed.
 */
export function OrderTabFrame({ latestSourceBalance, children, keypad, onPressAmount }: OrderTabFrameProps) {
  const tw = useTailwind();
  const dispatch = useDispatch();
  const sourceToken = useSelector(selectSourceToken);
  const sourceAmount = useSelector(selectSourceAmount);
  const tokenFiatRate = useTokenFiatRate(sourceToken);
  const onAmountChange = (amount: string | undefined) => dispatch(setSourceAmount(amount));
  const fiatToggle = useSwapFiatToggle({ sourceToken, sourceAmount, tokenFiatRate, onAmountChange });
  useDefaultSlippage();
  const typed = keypad ?? {
    value: fiatToggle.text ?? '',
    decimals: fiatToggle.isFiatMode ? 2 : (sourceToken?.decimals ?? 0),
    onChange: fiatToggle.onType,
  };
  const noOrders = (emptyDescription: string) => ({ items: [], emptyDescription });

  return (
    <View style={tw('flex-1')}>
      <ScrollView
        style={tw('flex-1')}
        contentContainerStyle={tw('gap-3 px-2 pb-4')}
        keyboardShouldPersistTaps="handled"
      >
        <SwapsInputs
          latestSourceBalance={latestSourceBalance}
          fiatToggle={fiatToggle}
          isTyping={!keypad}
          isCompact
          onPressAmount={() => onPressAmount?.()}
        />
        {children}
        <HardwareWalletUnsupportedBanner />
        <BannerAlert severity="info" description={strings('bridge.orders.not_yet')} />
        <OrdersTabs
          panels={{
            [OrdersTabKey.OpenOrders]: noOrders(strings('bridge.orders.no_open')),
            [OrdersTabKey.History]: noOrders(strings('bridge.orders.no_history')),
          }}
        />
      </ScrollView>
      <View style={tw('px-6 pb-8 pt-2')}>
        <Keypad value={typed.value} decimals={typed.decimals} onChange={({ value }) => typed.onChange(value)} />
      </View>
    </View>
  );
}
