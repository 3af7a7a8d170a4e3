import type { GasFeePreference } from '@nembra/preferences-controller';
import { createContext, type ReactNode, type RefObject, useContext } from 'react';
import type { ConfirmationView } from './tables';

export type ConfirmationContextValue = {
  /** The one that the transaction's type has, if any. */
  view?: ConfirmationView;
  /** The user has said yes, and the request is being signed and sent. */
  isAnswering: boolean;
  /** The request has only just come under the finger, or changed there. */
  isHeld: boolean;
  maxValueMode: boolean;
  /** The amount is about to follow a new fee. */
  isTransactionValueUpdating: boolean;
  /** Leads on through a request that does not fit the screen. Absent once its end has been in sight. */
  readOn?: () => void;
  /** Resolves to whether the request was signed and sent; the screen tells of a failure itself. */
  confirm(): Promise<boolean>;
  reject(): void;
  /** While it holds a function, going back runs that and does not reject. */
  qxPayRequestInProgressNavHandler: RefObject<(() => void) | false>;
  /** Why the purchase of the coin that was to pay has failed. */
  headlessBuyError?: string;
  setHeadlessBuyError(message: string | undefined): void;
  /** What the account's next transactions begin with, once this one has been sent. */
  setFeePreference(preference: GasFeePreference | undefined): void;
  /** Lays a sheet over the confirmation, or takes it away. It goes with its request. */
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
