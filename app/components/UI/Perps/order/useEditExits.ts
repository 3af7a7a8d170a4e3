import { usePerpsNavigation } from '../frame/usePerpsNavigation';
import { usePerpsOrderContext, usePerpsOrderFigures } from './PerpsOrderProvider';

/** Opens the take profit and stop loss of the order that is being set up. */
export function useEditExits(source?: string): () => void {
  const { navigateToTPSL } = usePerpsNavigation();
  const { orderForm, setTakeProfitPrice, setStopLossPrice } = usePerpsOrderContext();
  const { outcome, szDecimals, liquidationPrice } = usePerpsOrderFigures();
  const { asset, direction, leverage, limitPrice, takeProfitPrice, stopLossPrice, type } = orderForm;
  return () =>
    navigateToTPSL({
      asset,
      direction,
      leverage,
      size: String(outcome?.opened ?? 0),
      szDecimals,
      source,
      ...(type === 'limit' && limitPrice && { limitPrice }),
      // What is left of a position on the other side is not what the exits protect.
      ...(outcome?.opened && liquidationPrice && { liquidationPrice }),
      initialTakeProfitPrice: takeProfitPrice,
      initialStopLossPrice: stopLossPrice,
      onConfirm: async (_position, takeProfit, stopLoss) => {
        setTakeProfitPrice(takeProfit ?? '');
        setStopLossPrice(stopLoss ?? '');
      },
    });
}
