import { createContext, useContext } from 'react';
import type { CustomAmountStage } from './CustomAmountStage';
import type { PayArea, PayTargetToken } from './createPayView';

export type CustomAmount = {
  area: PayArea;
  token: PayTargetToken;
  stage: CustomAmountStage;
  setStage(stage: CustomAmountStage): void;
  /** In dollars, as typed. */
  text: string;
  type(text: string): void;
  /** Undefined until the balance is known. */
  takePercent?: (percent: number) => void;
  /** The balance that can be spent or withdrawn, in dollars. */
  balanceUsd?: string;
  /** The amount is being written into the transaction. */
  isUpdating: boolean;
  /** The amount could not be written into the transaction. */
  hasFailed: boolean;
  /** Writes the amount into the transaction, and continues to the review. */
  submit(): void;
};

export const CustomAmountContext = createContext<CustomAmount | undefined>(undefined);

export function useCustomAmount(): CustomAmount {
  const value = useContext(CustomAmountContext);
  if (!value) throw new Error('This piece belongs to a transaction that is paid for');
  return value;
}
