import type { MarketPriceUpdate } from '@nembra/predict-controller';
import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { EngineHolder } from '~/core/Engine/holder';
import { createPriceHub } from './priceHub';

type Prices = Readonly<Record<string, MarketPriceUpdate>>;
const NONE: Prices = {};

// The controller is read on each call, because restoring a wallet creates a new one.
const listenToPrices = createPriceHub((tokenIds, hear) =>
  EngineHolder.isRunning
    ? EngineHolder.context.PredictController.subscribeToMarketPrices(tokenIds, hear)
    : () => undefined,
);

/** The live best offers for some tokens, while the screen is focused. */
export function useLiveMarketPrices(tokenIds: readonly (string | undefined)[]) {
  const key = tokenIds.filter(Boolean).join();
  const [known, setKnown] = useState({ key, prices: NONE });
  useFocusEffect(
    useCallback(() => {
      if (!key) return;
      return listenToPrices(key.split(','), (updates) =>
        setKnown((before) => {
          const prices = Object.fromEntries(updates.map((update) => [update.tokenId, update]));
          return { key, prices: before.key === key ? { ...before.prices, ...prices } : prices };
        }),
      );
    }, [key]),
  );
  // Prices of previously requested tokens would be outdated.
  const prices = known.key === key ? known.prices : NONE;
  return { getPrice: useCallback((tokenId: string): MarketPriceUpdate | undefined => prices[tokenId], [prices]) };
}
