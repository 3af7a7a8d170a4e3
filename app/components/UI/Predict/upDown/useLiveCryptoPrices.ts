import type { CryptoPriceUpdate } from '@nembra/predict-controller';
import { useEffect, useEffectEvent, useState } from 'react';
import { EngineHolder } from '~/core/Engine/holder';

/** Hears what a coin costs. Connected as soon as the line is open or the first price has come. */
export function useLiveCryptoPrices(
  symbol: string | undefined,
  onPrice: (update: CryptoPriceUpdate) => void,
  twapWindowSeconds?: number,
): { isConnected: boolean } {
  const [isConnected, setConnected] = useState(false);
  const tell = useEffectEvent(onPrice);
  useEffect(() => {
    if (!symbol) return;
    const { PredictController } = EngineHolder.context;
    let isActive = true;
    const hear = (update: CryptoPriceUpdate) => {
      // Prices come in batches: one may be under way while the screen leaves.
      if (!isActive) return;
      setConnected(true);
      tell(update);
    };
    const unsubscribe = PredictController.subscribeToCryptoPrices([symbol], hear, { twapWindowSeconds });
    if (PredictController.getConnectionStatus().rtdsConnected) setConnected(true);
    return () => {
      isActive = false;
      setConnected(false);
      unsubscribe();
    };
  }, [symbol, twapWindowSeconds]);
  return { isConnected };
}
