import type { Hex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import type { ComponentType } from 'react';
import type { TextKey } from '~/locales/i18n';
import { strings } from '~/locales/i18n';
import type { ConfirmationView } from '~/screens/Confirmations';
import { CustomAmountFooter } from './CustomAmountFooter';
import { CustomAmountInfo } from './CustomAmountInfo';
import type { CustomAmountStage } from './CustomAmountStage';

export type PayTargetToken = { address: Hex; chainId: Hex; symbol: string; decimals: number };

/** What an area tells of its deposits or withdrawals. They are in a token that is worth a dollar. */
export type PayArea = {
  /** The words of the bar. */
  title: TextKey;
  /** What a deposit needs, or a withdrawal delivers. */
  getToken(transaction: TransactionMeta): PayTargetToken;
  minimumUsd?: number;
  /** What stands there before anybody types. */
  getInitialUsd?(transaction: TransactionMeta): string | undefined;
  /** A hook: whether all that the payer has stands there before anybody types. */
  useBeginsWithAll?(transaction: TransactionMeta): boolean;
  /** Where the user is at first: with the amount, unless that is settled already. */
  getInitialStage?(transaction: TransactionMeta): CustomAmountStage;
  /** A hook: what the user has in this area, in the token's smallest unit. A withdrawal cannot take more. */
  useBalance?(): bigint | undefined;
  /** The area's own screen is shown again after it, and not Activity. */
  returnsToSource?: boolean;
  /** Others send it at their own cost, as long as it is not exchanged. */
  isSentByOthers?(transaction: TransactionMeta): boolean;
  /** A hook that runs for as long as the request is open, for reports of the area's own. */
  useReports?(): void;
  /** Rows that only this area has, among those that are read before confirming. */
  Rows?: ComponentType;
  /** Puts an amount, in the smallest unit, into the transaction. Needed where that is no plain transfer. */
  setAmount?(transaction: TransactionMeta, amount: bigint): Promise<unknown>;
};

const areas = new WeakMap<ConfirmationView, PayArea>();

/**
 * The line of a pay type in the `views` of Confirm: first an amount, then what it costs. An `Info` of the area's own
 * finds both through `useCustomAmount`.
 */
export function createPayView(area: PayArea, { Info = CustomAmountInfo }: { Info?: ComponentType } = {}) {
  const view: ConfirmationView = {
    Info,
    Footer: CustomAmountFooter,
    getTitle: () => ({ title: strings(area.title) }),
    hasBackArrow: true,
    disablesScroll: true,
    tellsWhatBlocks: true,
    showsOwnBatches: true,
    returnsToSource: area.returnsToSource,
    isSentByOthers: area.isSentByOthers,
  };
  areas.set(view, area);
  return view;
}

export const findPayArea = (view: ConfirmationView | undefined) => view && areas.get(view);
