import type { BridgeQuote } from '@nembra/bridge-controller';
import { useEffect, useState } from 'react';

const REST_MS = 1000;

/**
 * True for a second after a new quote is worse than the last one, or after the button's meaning has changed: a press
 * meant for the earlier state must not send the new one.
 */
export function useIsResting(
  quote: BridgeQuote | undefined,
  meaning: string,
  /** For a button that replaces one that was just pressed. */
  restsAtFirst = false,
): boolean {
  const [seen, setSeen] = useState({ quote, meaning });
  const [restCount, setRestCount] = useState(restsAtFirst ? 1 : 0);
  const [endedCount, setEndedCount] = useState(0);

  if ((quote && quote !== seen.quote) || meaning !== seen.meaning) {
    setSeen({ quote: quote ?? seen.quote, meaning });
    if (meaning !== seen.meaning || isWorse(quote, seen.quote)) setRestCount(restCount + 1);
  }
  useEffect(() => {
    const timer = setTimeout(() => setEndedCount(restCount), REST_MS);
    return () => clearTimeout(timer);
  }, [restCount]);
  return endedCount !== restCount;
}

function isWorse(quote: BridgeQuote | undefined, before: BridgeQuote | undefined): boolean {
  if (!quote || !before) return false;
  const [now, then] = [quote.quote, before.quote];
  const isSameTrade = now.src.amount === then.src.amount && now.destAsset.assetId === then.destAsset.assetId;
  const isDearer = Number(quote.relayerFee?.amount ?? 0) > Number(before.relayerFee?.amount ?? 0);
  return isSameTrade && (isDearer || BigInt(now.minDestTokenAmount) < BigInt(then.minDestTokenAmount));
}
