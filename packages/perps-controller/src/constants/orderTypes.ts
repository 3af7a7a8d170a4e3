/** The exchange's names for the kinds of resting orders. */
export const DETAILED_ORDER_TYPES = {
  LIMIT: 'Limit',
  MARKET: 'Market',
  STOP_LIMIT: 'Stop Limit',
  STOP_MARKET: 'Stop Market',
  TAKE_PROFIT_LIMIT: 'Take Profit Limit',
  TAKE_PROFIT_MARKET: 'Take Profit Market',
} as const;

/**
 * Takes out the two plain types and keeps the rest, so a type added above counts as TPSL unless it
 * is taken out here too.
 */
const { LIMIT, MARKET, ...tpslTypes } = DETAILED_ORDER_TYPES;
const TPSL_TYPES: readonly string[] = Object.values(tpslTypes);

/**
 * The match is exact, and an unknown or missing type gives false.
 */
export function isTPSLOrder(detailedOrderType: string | undefined): boolean {
  return detailedOrderType !== undefined && TPSL_TYPES.includes(detailedOrderType);
}
