import { createContext, useContext } from 'react';
import type { QuickBuySheet } from './useQuickBuySheet';

export const QuickBuyContext = createContext<QuickBuySheet | undefined>(undefined);

export function useQuickBuyContext(): QuickBuySheet {
  const sheet = useContext(QuickBuyContext);
  if (!sheet) throw new Error('QuickBuy compound components must be rendered within QuickBuy.Root');
  return sheet;
}
