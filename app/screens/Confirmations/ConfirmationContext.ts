import type { GasFeePreference } from '@nembra/preferences-controller';
import { createContext, type ReactNode, type RefObject, useContext } from 'react';
import type { ConfirmationView } from './tables';

export type ConfirmationContextValue = {
  /** The view for the transaction's type, if it has one. */
  view?: ConfirmationView;
  /** The user has confirmed, and the request is being signed and sent. */
  isAnswering: boolean;
  /** The request has just appeared or changed, and a tap may have been meant for what was there before. */
  isHeld: boolean;
  maxValueMode: boolean;
  /** The amount is about to be adjusted to a new fee. */
  isTransactionValueUpdating: boolean;
  /** The user is still entering the amount, so the transaction has no final content to judge yet. */
  isAmountOpen?: boolean;
  /** Scrolls on through a request that does not fit the screen. Undefined once its end has been visible. */
  readOn?: () => void;
  /** Resolves to whether the request was signed and sent. The screen itself shows a failure. */
  confirm(): Promise<boolean>;
  reject(): void;
  /** While this holds a function, going back calls it in place of rejecting the request. */
  qxPayRequestInProgressNavHandler: RefObject<(() => void) | false>;
  /** Why the purchase of the coin meant for this payment failed. */
  headlessBuyError?: string;
  setHeadlessBuyError(message: string | undefined): void;
  /** Sets the fee preference for the account's next transactions, which is saved once this one is sent. */
  setFeePreference(preference: GasFeePreference | undefined): void;
  /** Shows a sheet over the confirmation, or removes it. The sheet closes with its request. */
  showSheet(sheet: ReactNode): void;
};

export const ConfirmationContext = createContext<ConfirmationContextValue | undefined>(undefined);

export function useConfirmationContext(): ConfirmationContextValue {
  const value = useContext(ConfirmationContext);
  if (!value) throw new Error('This piece belongs inside a confirmation');
  return value;
}

export function useMaxValueMode(): { maxValueMode: boolean } {
  return { maxValueMode: useConfirmationContext().maxValueMode };
}
