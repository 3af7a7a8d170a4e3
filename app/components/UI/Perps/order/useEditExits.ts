import { usePerpsNavigation } from '../frame/usePerpsNavigation';
import { usePerpsOrderContext, usePerpsOrderFigures } from './PerpsOrderProvider';

/** Returns a function that opens the order's take profit and stop loss. */
export function useEditExits(source?: string): () => void {
  const { navigateToTPSL } = usePerpsNavigation();
  const { orderForm, setTakeProfitPrice, setStopLossPrice } = usePerpsOrderContext();
  const { outcome, liquidationPrice } = usePerpsOrderFigures();
  const { asset, direction, leverage, limitPrice, takeProfitPrice, stopLossPrice, type } = orderForm;
  return () =>
    navigateToTPSL({
      asset,
      direction,
      leverage,
      size: String(outcome?.opened ?? 0),
      source,
      ...(type === 'limit' && limitPrice && { limitPrice }),
      // If the order only reduces a position, its liquidation price does not matter for the exits.
      ...(outcome?.opened && liquidationPrice && { liquidationPrice }),
      initialTakeProfitPrice: takeProfitPrice,
      initialStopLossPrice: stopLossPrice,
      onConfirm: async (_position, takeProfit, stopLoss) => {
        setTakeProfitPrice(takeProfit ?? '');
        setStopLossPrice(stopLoss ?? '');
      },
    });
}
