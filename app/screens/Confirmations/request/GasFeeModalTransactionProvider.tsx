import { createContext, type ReactNode, useContext, useMemo } from 'react';

const Context = createContext<{ transactionId: string | null }>({ transactionId: null });

/** Makes the fee components inside it use another transaction than that of the current approval. */
export function GasFeeModalTransactionProvider({
  transactionId = null,
  children,
}: {
  transactionId?: string | null;
  children: ReactNode;
}) {
  return <Context value={useMemo(() => ({ transactionId }), [transactionId])}>{children}</Context>;
}

export const useGasFeeModalTransaction = () => useContext(Context);
