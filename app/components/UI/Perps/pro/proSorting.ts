import {
  DEFAULT_PRO_LAYOUT_PREFERENCES,
  type PerpsOrder,
  type PerpsPosition,
  type PerpsProLayoutPreferences,
} from '@nembra/perps-controller';
import { resolveOrderDisplayPriceAndLabel } from '../orders/orderDisplay';

export type SideFilter = PerpsProLayoutPreferences['positionsSideFilter'];
export type SortDirection = PerpsProLayoutPreferences['positionsSortDirection'];
export type SortConfig<Field extends string = string> = { field: Field; direction: SortDirection };
export type PositionSort = SortConfig<PerpsProLayoutPreferences['positionsSortField']>;
export type OrderSort = SortConfig<PerpsProLayoutPreferences['ordersSortField']>;

export const PRO_POSITION_SORT_OPTIONS = [
  { id: 'positionValue', labelKey: 'perps.pro_positions_panel.sort.position_value' },
  { id: 'unrealizedPnl', labelKey: 'perps.pro_positions_panel.sort.unrealized_pnl' },
  { id: 'fundingRate', labelKey: 'perps.pro_positions_panel.sort.funding_rate' },
] as const;

export const PRO_ORDER_SORT_OPTIONS = [
  { id: 'orderValue', labelKey: 'perps.pro_positions_panel.sort.order_value' },
  { id: 'size', labelKey: 'perps.pro_positions_panel.sort.size' },
  { id: 'price', labelKey: 'perps.pro_positions_panel.sort.price' },
  { id: 'time', labelKey: 'perps.pro_positions_panel.sort.time' },
] as const;

const defaults = DEFAULT_PRO_LAYOUT_PREFERENCES;
export const DEFAULT_PRO_POSITION_SORT: PositionSort = {
  field: defaults.positionsSortField,
  direction: defaults.positionsSortDirection,
};
export const DEFAULT_PRO_ORDER_SORT: OrderSort = {
  field: defaults.ordersSortField,
  direction: defaults.ordersSortDirection,
};

const readFigure = (text: string | undefined) => Number.parseFloat(text ?? '') || 0;
const compareTexts = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0);

/** Equal values use the same tie-breaker in both directions, so that rows do not swap places. */
export const compareProSortValues = (a: number, b: number, direction: SortDirection, breakTie: () => number): number =>
  a === b ? breakTie() : direction === 'asc' ? a - b : b - a;

export function sortProPositions(
  positions: readonly PerpsPosition[],
  { field, direction }: SortConfig,
  fundingRates?: Readonly<Record<string, number>>,
): PerpsPosition[] {
  const read = ({ symbol, positionValue, unrealizedPnl }: PerpsPosition): number => {
    if (field === 'positionValue') return readFigure(positionValue);
    if (field === 'unrealizedPnl') return readFigure(unrealizedPnl);
    return (field === 'fundingRate' && fundingRates?.[symbol]) || 0;
  };
  return [...positions].sort((a, b) =>
    compareProSortValues(read(a), read(b), direction, () => compareTexts(a.symbol, b.symbol)),
  );
}

export function sortProOrders(orders: readonly PerpsOrder[], { field, direction }: SortConfig): PerpsOrder[] {
  const readSize = ({ originalSize, size }: PerpsOrder) => Math.abs(readFigure(originalSize || size));
  const readPrice = (order: PerpsOrder) => resolveOrderDisplayPriceAndLabel(order).priceValue ?? 0;
  const read = (order: PerpsOrder): number => {
    if (field === 'orderValue') return readSize(order) * readPrice(order);
    if (field === 'size') return readSize(order);
    if (field === 'price') return readPrice(order);
    return field === 'time' ? (order.timestamp ?? 0) : 0;
  };
  return [...orders].sort((a, b) =>
    compareProSortValues(read(a), read(b), direction, () => compareTexts(a.orderId, b.orderId)),
  );
}
