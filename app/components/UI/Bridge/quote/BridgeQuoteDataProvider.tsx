import { createContext, type ReactNode, useContext } from 'react';
import { type BridgeQuoteData, useBridgeQuoteData } from './useBridgeQuoteData';

export const BridgeQuoteDataContext = createContext<BridgeQuoteData | undefined>(undefined);

/** Works out the quotes once for all that a tab shows. Two tabs would ask the one controller against each other. */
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
