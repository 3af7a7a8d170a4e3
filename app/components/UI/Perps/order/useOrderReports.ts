import { PERPS_EVENT_PROPERTY as PROPERTY, PERPS_EVENT_VALUE as VALUE } from '@nembra/perps-controller';
import { useEffect, useEffectEvent } from 'react';
import { KestlyticsEvents } from '~/core/Analytics';
import { usePerpsAnalyticsTracker } from '../hooks/usePerpsAnalyticsTracker';
import { derivePerpsTradeAction } from '../trading/derivePerpsTradeAction';
import type { PerpsOrderForm } from './orderForm';
import { usePerpsOrderContext, usePerpsOrderFigures } from './PerpsOrderProvider';

const STILL_MS = 1_000;
export const PERPS_ANALYTICS_PREVIOUS_LEVERAGE = 'previous_leverage';

const directionOf = ({ direction }: PerpsOrderForm) =>
  direction === 'long' ? VALUE.DIRECTION.LONG : VALUE.DIRECTION.SHORT;

/** Reports once that the user is considering an order, when its figures have not changed for a second. */
export function useTradeConsidered(inputMethod: string): void {
  const { track } = usePerpsAnalyticsTracker();
  const { orderForm, payToken } = usePerpsOrderContext();
  const { position } = usePerpsOrderFigures();
  const action = derivePerpsTradeAction(position, orderForm.direction);
  const { asset, direction, type, amount, leverage, takeProfitPrice, stopLossPrice } = orderForm;
  const report = useEffectEvent(() =>
    track(KestlyticsEvents.PERPS_TRANSACTION_CONSIDERED, {
      [PROPERTY.ORDER_CONTEXT]: 'trade',
      [PROPERTY.ACTION]: action,
      [PROPERTY.ORDER_SIZE]: Number(amount),
      [PROPERTY.INPUT_METHOD]: inputMethod,
      [PROPERTY.ASSET]: asset,
      [PROPERTY.DIRECTION]: directionOf(orderForm),
      [PROPERTY.ORDER_TYPE]: type,
      [PROPERTY.ORDER_HAS_TP]: Boolean(takeProfitPrice),
      [PROPERTY.ORDER_HAS_SL]: Boolean(stopLossPrice),
      [PROPERTY.LEVERAGE]: leverage,
      [PROPERTY.TRADE_WITH_TOKEN]: payToken !== undefined,
      ...(payToken && { [PROPERTY.FROM_TOKEN]: payToken.symbol, [PROPERTY.FROM_CHAIN]: payToken.chainId }),
    }),
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of any value restarts the wait.
  useEffect(() => {
    if (!(Number(amount) > 0)) return;
    const timer = setTimeout(() => report(), STILL_MS);
    return () => clearTimeout(timer);
  }, [asset, direction, type, amount, leverage, takeProfitPrice, stopLossPrice, inputMethod, action, payToken?.symbol]);
}

/** Changes the leverage, and reduces the amount if the balance no longer covers it. */
export function useLeverageChange(): (leverage: number, source?: 'slider' | 'preset') => void {
  const { track } = usePerpsAnalyticsTracker();
  const { orderForm, setLeverage, setAmount } = usePerpsOrderContext();
  const { getMaxAmount, isBalanceKnown } = usePerpsOrderFigures();
  return (leverage, source) => {
    const { asset, amount, reduceOnly, leverage: previous } = orderForm;
    setLeverage(leverage);
    const most = getMaxAmount(leverage);
    if (isBalanceKnown && !reduceOnly && most > 0 && Number(amount) > most) setAmount(String(most));
    track(KestlyticsEvents.PERPS_UI_INTERACTION, {
      [PROPERTY.ASSET]: asset,
      [PROPERTY.DIRECTION]: directionOf(orderForm),
      [PROPERTY.LEVERAGE_USED]: leverage,
      [PERPS_ANALYTICS_PREVIOUS_LEVERAGE]: previous,
      ...(source && {
        [PROPERTY.INPUT_METHOD]: source === 'slider' ? VALUE.INPUT_METHOD.SLIDER : VALUE.INPUT_METHOD.PRESET,
      }),
      [PROPERTY.INTERACTION_TYPE]: VALUE.INTERACTION_TYPE.LEVERAGE_CHANGED,
      [PROPERTY.SETTING_TYPE]: VALUE.SETTING_TYPE.LEVERAGE,
    });
  };
}
