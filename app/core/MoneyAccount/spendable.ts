import type { MoneyAccountBalance } from '@nembra/money-account-controller';
import { isOnItsWay, type TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import type { PaymentOverride } from '@nembra/transaction-pay-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { reactQueryService } from '~/core/ReactQueryService';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';
import { isMoneyWithdrawTx, MoneyAccountBalanceServiceQueryKeys, readWithdrawnPayment } from '~/util/money';

/** In kUSD's smallest unit. `readAt` is in milliseconds. */
type Balance = { units: bigint; readAt: number };
type Payment = { id: string; units: bigint; confirmedAt?: number };

const MONEY_ACCOUNT_PAYS: PaymentOverride = 'moneyAccount';

/** The latest payments from the money account, and its balance before the first of them. */
let latest: { before: bigint; payments: Payment[] } = { before: 0n, payments: [] };

function hasNotFailed({ id }: Payment): boolean {
  const { transactions } = EngineHolder.context.TransactionController.state;
  const status = transactions.find((one) => one.id === id)?.status;
  return status !== undefined && (isOnItsWay(status) || status === TransactionStatus.confirmed);
}

/** Notes what a payment takes out of the money account, because the balance still includes it for a while. */
export function handleTransactionApprovedForMoneyAccount(transaction: TransactionMeta): void {
  const units = readSpentUnits(transaction);
  const balance = units ? findBalance() : undefined;
  if (!units || !balance) return;
  if (!isAwaitingRead(balance)) latest = { before: balance.units, payments: [] };
  latest.payments.push({ id: transaction.id, units });
}

/** The balance is read again after each confirmed payment, and includes it from then on. */
export function handleTransactionConfirmedForMoneyAccount({ id }: TransactionMeta): void {
  const payment = latest.payments.find((one) => one.id === id);
  if (payment) payment.confirmedAt = Date.now();
}

const isAwaitingRead = ({ readAt }: Balance): boolean =>
  latest.payments.some((payment) => hasNotFailed(payment) && !(readAt > (payment.confirmedAt ?? Infinity)));

/**
 * How much of a balance of the money account can be spent. A payment that is on its way is taken off once, whether or
 * not the balance was read after it had left. Money that has come in since then counts.
 */
export function limitToSpendable(balance: Balance): bigint {
  const { units: total } = balance;
  if (!isAwaitingRead(balance)) return total;
  const spent = latest.payments.filter(hasNotFailed).reduce((sum, { units }) => sum + units, 0n);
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
  const {
    isPostQuote,
    paymentOverride,
    quotes = [],
  } = EngineHolder.context.TransactionPayController.state.transactionData[transaction.id] ?? {};
  if (paymentOverride !== MONEY_ACCOUNT_PAYS || isPostQuote) return undefined;
  return quotes.reduce((sum, { sourceAmount }) => sum + BigInt(sourceAmount.raw), 0n);
}
