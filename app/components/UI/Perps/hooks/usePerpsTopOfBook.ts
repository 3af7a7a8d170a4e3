import type { TopOfBook } from '~/core/Perps';
import { useStreamValue } from './useStreamValue';

/** The best offers of a market. */
export const usePerpsTopOfBook = ({ symbol }: { symbol: string }): TopOfBook | undefined =>
  useStreamValue<TopOfBook | undefined>('market', symbol || undefined, (stream, callback) =>
    stream.topOfBook.subscribeToSymbol({ symbol, callback }),
  );
