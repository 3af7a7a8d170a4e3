import { useEffect, useEffectEvent, useState } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { useIsTradeUnderWay } from '~/hooks/useIsTradeUnderWay';
import { selectIsOffline } from '~/selectors/connectivityController';
import { isTradeBeingSubmitted } from '~/util/swaps';
import type { BatchSellRequest } from './requests';

const PAUSE_MS = 500;

/** Has the controller ask for a quote of each row, once the rows have come to rest. */
export function useBatchSellQuoting(requests: readonly BatchSellRequest[]): { askAgain(): void } {
  const isOffline = useSelector(selectIsOffline);
  const [round, setRound] = useState(0);
  const key = JSON.stringify(requests.map(({ quoteRequest }) => quoteRequest));
  // A submission stops the quotes. Whoever is still here after it could not sell, and needs new ones.
  const isUnderWay = useIsTradeUnderWay();
  const canAsk = requests.length > 0 && !isOffline && !isUnderWay;

  const ask = useEffectEvent(() => {
    const { BridgeController } = EngineHolder.context;
    for (const [index, { quoteRequest, context }] of requests.entries()) {
      void BridgeController.updateBridgeQuoteRequestParams(quoteRequest, context, index, requests.length);
    }
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: other rows, or a press, ask anew.
  useEffect(() => {
    // What an earlier round has brought cannot be sold at any more, and must not be offered until the new quotes come.
    forgetQuotes();
    if (!canAsk) return;
    const timer = setTimeout(ask, PAUSE_MS);
    return () => clearTimeout(timer);
  }, [key, canAsk, round]);

  useEffect(() => forgetQuotes, []);
  return { askAgain: () => setRound((count) => count + 1) };
}

/** What is being sent still needs them. */
function forgetQuotes(): void {
  if (EngineHolder.isRunning && !isTradeBeingSubmitted()) EngineHolder.context.BridgeController.resetState();
}
