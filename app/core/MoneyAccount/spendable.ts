import type { MoneyAccountBalance } from '@nembra/money-account-controller';
import { isOnItsWay, type TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import { KUSD_DECIMALS } from '~/constants/kusd';
import { EngineHolder } from '~/core/Engine/holder';
import { reactQueryService } from '~/core/ReactQueryService';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';
import {
  isMoneyWithdrawTx,
  isPerpsPredictMoneyDeposit,
  MoneyAccountBalanceServiceQueryKeys,
  readWithdrawnPayment,
} from '~/util/money';
import { calcTokenValue } from '~/util/transactions';

/** In kUSD's smallest unit. `readAt` is in milliseconds. */
type Balance = { units: bigint; readAt: number };
/** `lastReadAt` is set when the payment has left: the balance read at that time may still include its money. */
type Payment = { id: string; units: bigint; lastReadAt?: number };

/** Only whole shares are redeemed, so a payment can take up to one share more than it needs, worth under two units. */
const ROUNDING_UNITS = 2n;

/** The latest payments from the money account, and its balance before the first of them. */
let latest: { before: bigint; payments: Payment[] } = { before: 0n, payments: [] };

const listTransactions = () => EngineHolder.context.TransactionController.state.transactions;

/** Whether a payment takes its money out. What comes back after a failure arrives in another account. */
function isSpent({ id }: Payment): boolean {
  const { nembraPay, status } = listTransactions().find((one) => one.id === id) ?? {};
  if (!status) return false;
  return isOnItsWay(status) || status === TransactionStatus.confirmed || nembraPay?.sourceHash !== undefined;
}

export function handleTransactionApprovedForMoneyAccount(): void {
  const balance = findBalance();
  if (balance) notePayments(balance);
}

/**
 * Notes what new payments take out of the money account, because the balance still includes it for a while. After a
 * restart, the payments that are still on their way are new too.
 */
function notePayments(balance: Balance): void {
  noteLeftPayments();
  const found = listTransactions().flatMap((transaction) => {
    const isNew = isLeaving(transaction) && !latest.payments.some(({ id }) => id === transaction.id);
    const units = isNew && readSpentUnits(transaction);
    return units ? [{ id: transaction.id, units }] : [];
  });
  if (found.length === 0) return;
  if (!isAwaitingRead(balance)) latest = { before: balance.units, payments: [] };
  latest.payments.push(...found);
}

/** Whether the money of a payment is still in the account. It leaves before it arrives. */
const isLeaving = ({ nembraPay, status }: TransactionMeta): boolean => isOnItsWay(status) && !nembraPay?.sourceHash;

/** A balance that is read after a payment has left is without its money. */
export function noteLeftPayments(): void {
  const { readAt = 0 } = findBalance() ?? {};
  for (const payment of latest.payments) {
    const transaction = listTransactions().find(({ id }) => id === payment.id);
    if (transaction && !isLeaving(transaction)) payment.lastReadAt ??= readAt;
  }
}

/** Any other time is that of a later read, even if the phone's clock was set back. */
const isAwaitingRead = ({ readAt }: Balance): boolean =>
  latest.payments.some((payment) => isSpent(payment) && (payment.lastReadAt ?? readAt) === readAt);

/**
 * How much of a balance of the money account can be spent. A payment that is on its way is taken off once, whether or
 * not the balance was read after it had left. Money that has come in since then counts.
 */
export function limitToSpendable(balance: Balance): bigint {
  notePayments(balance);
  const { units: total } = balance;
  if (!isAwaitingRead(balance)) return total;
  const spent = latest.payments.filter(isSpent).reduce((sum, { units }) => sum + units + ROUNDING_UNITS, 0n);
  const received = total - latest.before;
  const rest = latest.before + (received > 0n ? received : 0n) - spent;
  if (rest > total) return total;
  return rest > 0n ? rest : 0n;
}

/**
 * Returns the most that the money account can pay, in kUSD's smallest unit. Undefined until its balance has been read.
 */
export function findMoneyAccountMaximum(): string | undefined {
  const balance = findBalance();
  return balance && `${limitToSpendable(balance)}`;
}

function findBalance(): Balance | undefined {
  const address = selectPrimaryMoneyAccount(ReduxService.store.getState())?.address;
  const queryKey = [MoneyAccountBalanceServiceQueryKeys.FETCH_BALANCE_WITH_FALLBACK, address];
  const { data, dataUpdatedAt: readAt = 0 } =
    reactQueryService.queryClient.getQueryState<MoneyAccountBalance>(queryKey) ?? {};
  return address && data ? { units: BigInt(data.totalBalance), readAt } : undefined;
}

function readSpentUnits(transaction: TransactionMeta): bigint | undefined {
  if (isMoneyWithdrawTx(transaction)) return readWithdrawnPayment(transaction)?.units;
  if (!isPerpsPredictMoneyDeposit(transaction)) return undefined;
  const { quotes } = EngineHolder.context.TransactionPayController.state.transactionData[transaction.id] ?? {};
  if (quotes) return quotes.reduce((sum, { sourceAmount }) => sum + BigInt(sourceAmount.raw), 0n);
  // The quotes are gone after a restart, but the record keeps their total in dollars.
  return BigInt(calcTokenValue(transaction.nembraPay?.totalFiat ?? 0, KUSD_DECIMALS).toFixed(0));
}
