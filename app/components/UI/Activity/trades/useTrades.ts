import { type ActivityItem, findTrades, isTradeUnderWay } from '@nembra/activity-formatting';
import { type BridgeHistoryItem, MAX_ATTEMPTS } from '@nembra/bridge-status-controller';
import { useEffect, useMemo, useRef } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectBridgeHistoryForAccount } from '~/selectors/bridge';

/**
 * The wallet's records of the trades behind an item. Opening the item resumes status requests that had been given up.
 */
export function useTrades(item: ActivityItem): BridgeHistoryItem[] {
  const history = useSelector(selectBridgeHistoryForAccount);
  const trades = useMemo(() => findTrades(history, item), [history, item]);
  const hasAskedAgain = useRef(false);
  useEffect(() => {
    if (hasAskedAgain.current || trades.length === 0) return;
    hasAskedAgain.current = true;
    const { BridgeStatusController } = EngineHolder.context;
    for (const [txMetaId, trade] of Object.entries(history)) {
      const isGivenUp = isTradeUnderWay(trade) && (trade.attempts?.counter ?? 0) >= MAX_ATTEMPTS;
      if (isGivenUp && trades.includes(trade)) BridgeStatusController.restartPollingForFailedAttempts({ txMetaId });
    }
  }, [history, trades]);
  return trades;
}
