import { useEffect, useEffectEvent, useState } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { useIsTradeUnderWay } from '~/hooks/useIsTradeUnderWay';
import { selectIsOffline } from '~/selectors/connectivityController';
import { isTradeBeingSubmitted } from '~/util/swaps';
import type { BatchSellRequest } from './requests';

const PAUSE_MS = 500;

/** Requests a quote for each row, after a pause in the user's changes. */
export function useBatchSellQuoting(requests: readonly BatchSellRequest[]): { askAgain(): void } {
  const isOffline = useSelector(selectIsOffline);
  const [round, setRound] = useState(0);
  const key = JSON.stringify(requests.map(({ quoteRequest }) => quoteRequest));
  // A submission stops the quotes. If it failed and the user is still here, new ones are needed.
  const isUnderWay = useIsTradeUnderWay();
  const canAsk = requests.length > 0 && !isOffline && !isUnderWay;

  const ask = useEffectEvent(() => {
    const { BridgeController } = EngineHolder.context;
    for (const [index, { quoteRequest, context }] of requests.entries()) {
      void BridgeController.updateBridgeQuoteRequestParams(quoteRequest, context, index, requests.length);
    }
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: changed rows or a press start a new request.
  useEffect(() => {
    // Clear the quotes of the previous request, which are no longer valid.
    forgetQuotes();
    if (!canAsk) return;
    const timer = setTimeout(ask, PAUSE_MS);
    return () => clearTimeout(timer);
  }, [key, canAsk, round]);

  useEffect(() => forgetQuotes, []);
  return { askAgain: () => setRound((count) => count + 1) };
}

/** Quotes that are being submitted are kept. */
function forgetQuotes(): void {
  if (EngineHolder.isRunning && !isTradeBeingSubmitted()) EngineHolder.context.BridgeController.resetState();
}
