import { createContext, type ReactNode, useContext } from 'react';
import { type BridgeQuoteData, useBridgeQuoteData } from './useBridgeQuoteData';

export const BridgeQuoteDataContext = createContext<BridgeQuoteData | undefined>(undefined);

/** Provides the quotes to all components of a tab. Mount only one: two would compete for the same quote controller. */
export function BridgeQuoteDataProvider({
  latestSourceAtomicBalance,
  children,
}: {
  latestSourceAtomicBalance: bigint | undefined;
  children: ReactNode;
}) {
  const data = useBridgeQuoteData({ latestSourceAtomicBalance });
  return <BridgeQuoteDataContext value={data}>{children}</BridgeQuoteDataContext>;
}

export function useBridgeQuoteDataContext(): BridgeQuoteData {
  const data = useContext(BridgeQuoteDataContext);
  if (!data) throw new Error('useBridgeQuoteDataContext must be used within BridgeQuoteDataProvider');
  return data;
}
