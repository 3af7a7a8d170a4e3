import { useSyncExternalStore } from 'react';
import { isTradeBeingSubmitted, subscribeToTradeGuard } from '~/util/swaps';

/** Whether a swap, a bridge or a sale is being submitted from any screen. */
export const useIsTradeUnderWay = (): boolean => useSyncExternalStore(subscribeToTradeGuard, isTradeBeingSubmitted);
