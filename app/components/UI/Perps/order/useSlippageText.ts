import { isLimitExecutionOrderType } from '@nembra/perps-controller';
import { locale, strings } from '~/locales/i18n';
import { withDecimalMark } from '~/util/amounts';
import { usePerpsEstimatedSlippage } from '../hooks/usePerpsEstimatedSlippage';
import { usePerpsOrderContext, usePerpsOrderFigures } from './PerpsOrderProvider';
import { writeBps } from './PerpsSlippageSheet';

/** How far from the price an order may be filled, and what the book lets expect. Nothing for one that names its price. */
export function useSlippageText(): string | undefined {
  const { orderForm } = usePerpsOrderContext();
  const { worth, maxSlippageBps } = usePerpsOrderFigures();
  const { estimatedSlippageBps } = usePerpsEstimatedSlippage({
    symbol: orderForm.asset,
    sizeUsd: worth,
    isBuy: orderForm.direction === 'long',
    // Nobody knows what the book will hold when a price is reached.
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
