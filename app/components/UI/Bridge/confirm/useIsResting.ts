import type { BridgeQuote } from '@nembra/bridge-controller';
import { useEffect, useState } from 'react';

const REST_MS = 1000;

/**
 * True for a second after a new quote has made the trade worse, or after the button has changed its meaning: a press
 * that was meant for what stood there before must not send what stands there now.
 */
export function useIsResting(
  quote: BridgeQuote | undefined,
  meaning: string,
  /** For a button that appears where another was just pressed. */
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
