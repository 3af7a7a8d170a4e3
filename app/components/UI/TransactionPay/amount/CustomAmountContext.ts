import { createContext, useContext } from 'react';
import type { CustomAmountStage } from './CustomAmountStage';
import type { PayArea, PayTargetToken } from './createPayView';

export type CustomAmount = {
  area: PayArea;
  token: PayTargetToken;
  stage: CustomAmountStage;
  setStage(stage: CustomAmountStage): void;
  /** In dollars, as it is typed. */
  text: string;
  type(text: string): void;
  /** Absent while it is not known what there is to take a share of. */
  takePercent?: (percent: number) => void;
  /** Of what can be spent, or withdrawn, in dollars. */
  balanceUsd?: string;
  /** The amount is on its way into the transaction. */
  isUpdating: boolean;
  /** It did not get there. */
  hasFailed: boolean;
  /** Puts the amount into the transaction, and goes on to what it costs. */
  submit(): void;
};

export const CustomAmountContext = createContext<CustomAmount | undefined>(undefined);

export function useCustomAmount(): CustomAmount {
  const value = useContext(CustomAmountContext);
  if (!value) throw new Error('This piece belongs to a transaction that is paid for');
  return value;
}
