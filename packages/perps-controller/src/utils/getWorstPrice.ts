import { BigNumber } from 'bignumber.js';
import { BASIS_POINTS_DIVISOR, ORDER_SLIPPAGE_CONFIG } from '../constants/perpsConfig';
import type { DecimalText, PerpsOrderParams } from '../types/records';

/** The worst price at which a market order may be filled, based on the price that the user saw. */
export function getWorstPrice({
  currentPrice = 0,
  isBuy,
  maxSlippageBps,
  slippage,
}: Pick<PerpsOrderParams, 'currentPrice' | 'isBuy' | 'maxSlippageBps' | 'slippage'>): DecimalText {
  const fromFraction = slippage === undefined ? undefined : slippage * BASIS_POINTS_DIVISOR;
  const part =
    (maxSlippageBps ?? fromFraction ?? ORDER_SLIPPAGE_CONFIG.DefaultMarketSlippageBps) / BASIS_POINTS_DIVISOR;
  return new BigNumber(String(currentPrice)).times(String(isBuy ? 1 + part : 1 - part)).toFixed();
}
