import { isLimitExecutionOrderType } from '@nembra/perps-controller';
import { locale, strings } from '~/locales/i18n';
import { withDecimalMark } from '~/util/amounts';
import { usePerpsEstimatedSlippage } from '../hooks/usePerpsEstimatedSlippage';
import { usePerpsOrderContext, usePerpsOrderFigures } from './PerpsOrderProvider';
import { writeBps } from './PerpsSlippageSheet';

/** The slippage limit and the expected slippage. Undefined for orders with a limit price. */
export function useSlippageText(): string | undefined {
  const { orderForm } = usePerpsOrderContext();
  const { worth, maxSlippageBps } = usePerpsOrderFigures();
  const { estimatedSlippageBps } = usePerpsEstimatedSlippage({
    symbol: orderForm.asset,
    sizeUsd: worth,
    isBuy: orderForm.direction === 'long',
    // The order book at a future trigger price is not known.
    enabled: orderForm.type === 'market',
  });
  if (isLimitExecutionOrderType(orderForm.type)) return undefined;
  const value = writeBps(maxSlippageBps);
  return estimatedSlippageBps === null
    ? strings('perps.slippage.row_format_pending', { value })
    : strings('perps.slippage.row_format', {
        value,
        est: withDecimalMark(locale, (estimatedSlippageBps / 100).toFixed(2)),
      });
}
