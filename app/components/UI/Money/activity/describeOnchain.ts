/*
 * Words the wallet's own transaction records as activity rows. Each record is first reduced to one
 * of three actions, which sets the label, the icon and the direction. The status then decides
 * whether the amount gets a sign, and the subtitle is derived from the action and the token
 * symbol.
 */
import type { IconName } from '@nembra/design-system';
import { isSameAddress } from '@nembra/primitives';
import { type TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import { KUSD_TOKEN } from '~/constants/kusd';
import { strings, type TextKey } from '~/locales/i18n';
import { isMoneyDepositTx, isPerpsPredictMoneyWithdraw, moneyFormatUsd, perpsPredictServiceFamily } from '~/util/money';
import { deriveSubtitle, type MoneyActivityDisplayInfo, writeKusd } from './describe';
import { findTransfer, readMoneyAmount } from './readAmount';

const ACTIONS: Record<'deposited' | 'received' | 'sent', { label: TextKey; icon: IconName }> = {
  deposited: { label: 'money.transaction.deposit', icon: 'Arrow2Down' },
  received: { label: 'money.transaction.received', icon: 'Arrow2Down' },
  sent: { label: 'money.transaction.withdrawal', icon: 'Arrow2UpRight' },
};
const FAILURES: readonly TransactionStatus[] = [TransactionStatus.failed, TransactionStatus.dropped];

/**
 * Any status that is neither confirmed nor a listed failure shows as pending.
 */
export const getMoneyTransactionStatus = ({ status }: TransactionMeta): MoneyActivityDisplayInfo['status'] =>
  status === TransactionStatus.confirmed ? 'confirmed' : FAILURES.includes(status) ? 'failed' : 'pending';

type Facts = {
  /** Address of the money account. */
  address: string | undefined;
  /** Symbol of the token that paid, or that was received. */
  symbol?: string;
  paymentMethod?: string;
};

/** Texts for the wallet's own record of a money account transaction. */
export function onchainDisplayInfo(
  transaction: TransactionMeta,
  { address, symbol = KUSD_TOKEN.symbol, paymentMethod }: Facts,
): MoneyActivityDisplayInfo {
  const isDeposit = isMoneyDepositTx(transaction) || isPerpsPredictMoneyWithdraw(transaction);
  // In a token transfer `txParams.to` is the token contract, so the recipient found in the call
  // data takes precedence.
  const recipient = findTransfer(transaction)?.to ?? transaction.txParams.to;
  // Perps and predict transactions are kept out here, so those that are not deposits count as
  // sent.
  const isReceipt =
    !isDeposit && !perpsPredictServiceFamily(transaction) && isSameAddress(recipient ?? '', address ?? '');
  const action = isDeposit ? 'deposited' : isReceipt ? 'received' : 'sent';
  const isIncoming = action !== 'sent';
  const status = getMoneyTransactionStatus(transaction);
  // A failed transaction has moved no money.
  const sign = status === 'failed' ? '' : isIncoming ? '+' : '-';
  // Undefined leaves both amount texts blank. A zero amount is still an object and is written as
  // 0.00.
  const amount = readMoneyAmount(transaction);
  const { label, icon } = ACTIONS[action];
  return {
    description: strings(label),
    label: deriveSubtitle(action, transaction, symbol, undefined, paymentMethod) ?? '',
    primaryAmount: amount ? writeKusd(amount, sign) : '',
    fiatAmount: amount ? `${sign}${moneyFormatUsd(amount)}` : '',
    isIncoming,
    icon,
    status,
  };
}
