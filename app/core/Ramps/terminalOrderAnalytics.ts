import { getInternalOrderCode, type RampsOrder } from '@nembra/ramps-controller';
import {
  clearTerminalOrderAnalyticsEntries,
  markTerminalOrderAnalyticsEmittedEntry,
} from '~/actions/terminalOrderAnalytics';
import { ReduxService } from '~/core/redux/ReduxService';

type OrderReference = Pick<RampsOrder, 'id' | 'providerOrderId'>;

const reportedCodes = new Set<string>();

/** Whether the end of an order was reported, in this run or an earlier one. */
export function hasEmittedTerminalOrderAnalytics(order: OrderReference): boolean {
  const code = getInternalOrderCode(order);
  return reportedCodes.has(code) || Boolean(ReduxService.store.getState().terminalOrderAnalytics[code]);
}

export function markTerminalOrderAnalyticsEmitted(order: OrderReference): void {
  const code = getInternalOrderCode(order);
  reportedCodes.add(code);
  ReduxService.store.dispatch(markTerminalOrderAnalyticsEmittedEntry(code));
}

export function resetTerminalOrderAnalytics(): void {
  reportedCodes.clear();
  ReduxService.store.dispatch(clearTerminalOrderAnalyticsEntries());
}
