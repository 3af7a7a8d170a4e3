import { createContext, useContext } from 'react';
import type { PayToken } from '~/selectors/payTokens';

export type PayWithSheetValue = {
  handlePayTokenSelection(token: PayToken): void;
  /** Closes the sheet, then calls `then`. */
  close(then?: () => void): void;
  /** Shows all tokens, with a search. */
  showTokens(): void;
};

export const PayWithSheetContext = createContext<PayWithSheetValue | undefined>(undefined);

/** For the hooks that return the sheet's sections. */
export function usePayWithSheet(): PayWithSheetValue {
  const value = useContext(PayWithSheetContext);
  if (!value) throw new Error('Sections belong into the pay-with sheet');
  return value;
}
