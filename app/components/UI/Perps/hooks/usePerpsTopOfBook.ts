import type { TopOfBook } from '~/core/Perps';
import { useStreamValue } from './useStreamValue';

/** A market's best bid and ask. */
export const usePerpsTopOfBook = ({ symbol }: { symbol: string }): TopOfBook | undefined =>
  useStreamValue<TopOfBook | undefined>('market', symbol || undefined, (stream, callback) =>
    stream.topOfBook.subscribeToSymbol({ symbol, callback }),
  );
