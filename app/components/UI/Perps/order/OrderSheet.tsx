import { foretellPosition } from '../maths/liquidation';
import type { PerpsOrderForm } from './orderForm';
import { PerpsLeverageSheet } from './PerpsLeverageSheet';
import { PerpsLimitPriceSheet } from './PerpsLimitPriceSheet';
import { usePerpsOrderContext, usePerpsOrderFigures } from './PerpsOrderProvider';
import { PerpsOrderTypeSheet, PLAIN_ORDER_TYPES } from './PerpsOrderTypeSheet';
import { PerpsPayWithSheet } from './PerpsPayWithSheet';
import { PerpsSlippageSheet } from './PerpsSlippageSheet';
import { useLeverageChange } from './useOrderReports';

export type OrderSheetName = 'type' | 'leverage' | 'limitPrice' | 'slippage' | 'payWith';

/** The sheets of the order form. */
export function OrderSheet({
  sheet,
  onOpen,
  types = PLAIN_ORDER_TYPES,
}: {
  sheet: OrderSheetName;
  onOpen: (sheet: OrderSheetName | undefined) => void;
  types?: readonly PerpsOrderForm['type'][];
}) {
  const { orderForm, setOrderType, commitLimitPrice } = usePerpsOrderContext();
  const figures = usePerpsOrderFigures();
  const changeLeverage = useLeverageChange();
  const { asset, direction, leverage, limitPrice } = orderForm;
  const { position, maxLeverage, leastLeverage, executionPrice, size, marketPrice } = figures;
  const onClose = () => onOpen(undefined);
  switch (sheet) {
    case 'type':
      return <PerpsOrderTypeSheet type={orderForm.type} onChoose={setOrderType} onClose={onClose} types={types} />;
    case 'slippage':
      return <PerpsSlippageSheet onClose={onClose} />;
    case 'payWith':
      return <PerpsPayWithSheet onClose={onClose} />;
    case 'limitPrice':
      return (
        <PerpsLimitPriceSheet
          {...{ asset, direction, limitPrice, marketPrice, onClose }}
          szDecimals={figures.isMarketKnown ? figures.szDecimals : undefined}
          onConfirm={commitLimitPrice}
        />
      );
    case 'leverage':
      return (
        <PerpsLeverageSheet
          leverage={leverage}
          minLeverage={leastLeverage}
          maxLeverage={maxLeverage}
          getLiquidationPrice={(next) =>
            foretellPosition({
              position,
              isBuy: direction === 'long',
              // The leverage can be set before an amount. A new position has the same price for any size.
              size: Number(size) > 0 ? size : 10 ** -figures.szDecimals,
              price: executionPrice,
              leverage: next,
              maxLeverage,
            })?.liquidationPrice
          }
          onConfirm={changeLeverage}
          onClose={onClose}
        />
      );
  }
}
