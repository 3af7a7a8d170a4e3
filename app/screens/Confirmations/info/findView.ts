/*
 * Finds the view for a transaction by its type, and failing that, by the types of its nested
 * calls. Without a match the result is undefined, and the screen falls back to the contract call
 * view.
 */
import { type PaymentType, type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { strings } from '~/locales/i18n';
import { isDappOrigin } from '~/util/origins';
import { openTable } from '~/util/tables';
import { readTransfer } from '../request/readTransfer';
import type { ConfirmationView } from '../tables';
import { TransferOrCallInfo } from './TransactionInfo';

const TRANSFER: ConfirmationView = {
  Info: TransferOrCallInfo,
  // Data that are not a transfer yield no title here, which leaves the choice to useTitle.
  getTitle: (transaction) => readTransfer(transaction) && { title: strings('confirm.title.transfer') },
};

/**
 * The Record type makes the compiler ask for an entry for each payment type.
 */
const PAYMENT_VIEWS: Record<PaymentType, () => ConfirmationView> = {
  [TransactionType.simpleSend]: () => TRANSFER,
  [TransactionType.tokenMethodTransfer]: () => TRANSFER,
  [TransactionType.tokenMethodTransferFrom]: () => TRANSFER,
  [TransactionType.tokenMethodSafeTransferFrom]: () => TRANSFER,
};

const views = openTable('confirm', 'views', PAYMENT_VIEWS);

export function findView(transaction: TransactionMeta | undefined): ConfirmationView | undefined {
  const view = views.find(transaction?.type);
  // Never for a site's batch: it could hide any call behind one with a reassuring view.
  if (view || !transaction || isDappOrigin(transaction.origin)) return view;
  // The first nested call whose view has showsOwnBatches decides for the whole batch; views
  // without that flag are passed over.
  return transaction.nestedTransactions?.map(({ type }) => views.find(type)).find((inner) => inner?.showsOwnBatches);
}
