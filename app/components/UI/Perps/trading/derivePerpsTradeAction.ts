import { PERPS_EVENT_VALUE, type PerpsPosition } from '@nembra/perps-controller';
import { getPositionDirection } from '../orders/orderRules';

const { ACTION } = PERPS_EVENT_VALUE;

/** Names an order's effect on the open position, for analytics. */
export function derivePerpsTradeAction(position: Pick<PerpsPosition, 'size'> | undefined, direction: 'long' | 'short') {
  const held = getPositionDirection(position?.size);
  if (held === 'unknown') return ACTION.CREATE_POSITION;
  if (held === direction) return ACTION.INCREASE_EXPOSURE;
  return held === 'long' ? ACTION.FLIP_LONG_TO_SHORT : ACTION.FLIP_SHORT_TO_LONG;
}

/** The screen from which a trade was started, for analytics. */
export const toPerpsEntryAttribution = ({ source }: { source?: string }) => (source ? { entryPoint: source } : {});
