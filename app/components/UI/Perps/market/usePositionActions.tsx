import { PERPS_EVENT_VALUE, type PerpsPosition } from '@nembra/perps-controller';
import { type ReactNode, useState } from 'react';
import { usePerpsNavigation } from '../frame/usePerpsNavigation';
import { getPositionDirection } from '../orders/orderRules';
import { type PositionSheet, PositionSheets } from '../position/PositionSheets';
import { readTrader } from '../trading/tradeSteps';
import { usePerpsTradeEntry, usePerpsTrading } from '../trading/usePerpsTrading';

const { PERP_ASSET_SCREEN, TRADE_ACTION } = PERPS_EVENT_VALUE.SOURCE;

type PositionActionSources = { source: string; modifySource: string; closeSource: string };
const ON_MARKET = { source: PERP_ASSET_SCREEN, modifySource: TRADE_ACTION, closeSource: TRADE_ACTION };

/** The actions of a position card, and the sheets they open. Render the sheets outside the scroll view. */
export function usePositionActions(
  /** The screen of the actions, for analytics. */
  { source, modifySource, closeSource }: PositionActionSources = ON_MARKET,
): {
  getActions: (position: PerpsPosition) => {
    onAutoClosePress: () => void;
    onMarginPress: () => void;
    onModifyPress: () => void;
    onClosePress: () => void;
    onSharePress: () => void;
  };
  sheets: ReactNode;
  closeSheets: () => void;
} {
  const enter = usePerpsTradeEntry();
  const { handleUpdateTPSL } = usePerpsTrading();
  const { navigateToTPSL, navigateToClosePosition, navigateToHeroCard } = usePerpsNavigation();
  const [shown, setShown] = useState<{ sheet: PositionSheet; position: PerpsPosition }>();
  const open = (position: PerpsPosition) => (sheet: PositionSheet | undefined) =>
    setShown(sheet && { sheet, position });

  const editExits = (position: PerpsPosition) => {
    const trader = readTrader();
    const { symbol, size, entryPrice, leverage, liquidationPrice, takeProfitPrice, stopLossPrice } = position;
    navigateToTPSL({
      asset: symbol,
      direction: getPositionDirection(size) === 'short' ? 'short' : 'long',
      leverage: leverage.value,
      size,
      entryPrice: Number(entryPrice),
      ...(Number(liquidationPrice) > 0 && { liquidationPrice: Number(liquidationPrice) }),
      initialTakeProfitPrice: takeProfitPrice,
      initialStopLossPrice: stopLossPrice,
      position,
      source,
      onConfirm: (_position, takeProfit, stopLoss, trackingData) =>
        handleUpdateTPSL(position, takeProfit, stopLoss, trackingData, { trader }),
    });
  };

  return {
    getActions: (position) => ({
      onAutoClosePress: () => void enter(TRADE_ACTION, () => editExits(position)),
      onMarginPress: () => void enter(TRADE_ACTION, () => open(position)('margin')),
      onModifyPress: () => void enter(modifySource, () => open(position)('modify')),
      // The exchange returns a position's value but not its price.
      onSharePress: () =>
        navigateToHeroCard({ position, price: Math.abs(Number(position.positionValue) / Number(position.size)) }),
      onClosePress: () => void enter(closeSource, () => navigateToClosePosition({ position, source })),
    }),
    sheets: shown ? (
      <PositionSheets sheet={shown.sheet} position={shown.position} onOpen={open(shown.position)} />
    ) : null,
    closeSheets: () => setShown(undefined),
  };
}
