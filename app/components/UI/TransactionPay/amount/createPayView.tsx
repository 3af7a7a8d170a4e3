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

/** The deposits or withdrawals of one feature. Their token must be worth one dollar. */
export type PayArea = {
  /** The title of the bar. */
  title: TextKey;
  /** The sentence that follows the name of the site, if one has asked for the payment. */
  subTitle?: TextKey;
  /** The token that a deposit needs, or a withdrawal delivers. */
  getToken(transaction: TransactionMeta): PayTargetToken;
  minimumUsd?: number;
  /** The amount that is filled in at first. */
  getInitialUsd?(transaction: TransactionMeta): string | undefined;
  /** A hook: whether the payer's whole balance is filled in at first. */
  useBeginsWithAll?(transaction: TransactionMeta): boolean;
  /** The first step: the amount, unless that is fixed. */
  getInitialStage?(transaction: TransactionMeta): CustomAmountStage;
  /** Whether the transaction needs an exact amount, which the user can't change. */
  isAmountFixed?: boolean;
  /** A hook: the user's balance in this feature, in the token's smallest unit. It limits withdrawals. */
  useBalance?(): bigint | undefined;
  /** Returns to the feature's own screen after the payment, in place of Activity. */
  returnsToSource?: boolean;
  /** Whether others send the transaction at their cost, as long as nothing is exchanged. */
  isSentByOthers?(transaction: TransactionMeta): boolean;
  /** A hook that runs while the request is open, for the feature's own analytics. */
  useReports?(): void;
  /** Additional rows of this feature in the review. */
  Rows?: ComponentType;
  /** Writes an amount (in the smallest unit) into the transaction. Needed if that is not a plain transfer. */
  setAmount?(transaction: TransactionMeta, amount: bigint): Promise<unknown>;
};

const areas = new WeakMap<ConfirmationView, PayArea>();

/**
 * Creates the `views` entry of a payment type for the confirmation: first the amount, then its cost. A custom `Info`
 * reads both with `useCustomAmount`.
 */
export function createPayView(area: PayArea, { Info = CustomAmountInfo }: { Info?: ComponentType } = {}) {
  const view: ConfirmationView = {
    Info,
    Footer: CustomAmountFooter,
    getTitle: () => ({ title: strings(area.title), subTitle: area.subTitle && strings(area.subTitle) }),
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
