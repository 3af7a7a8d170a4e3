import type { CryptoPriceUpdate } from '@nembra/predict-controller';
import { useEffect, useEffectEvent, useState } from 'react';
import { EngineHolder } from '~/core/Engine/holder';

/** Reports the live prices of a coin. `isConnected` is true once the socket is open or the first price has arrived. */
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
      // Prices arrive in batches, and one may still be delivered after the component has unmounted.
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
