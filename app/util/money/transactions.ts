import { isSameAddress } from '@nembra/primitives';
import { type NestedTransaction, type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import type { PaymentOverride } from '@nembra/transaction-pay-controller';
import { KUSD_TOKEN_ADDRESS } from '~/constants/kusd';
import { MONEY_ACCOUNT_CHAIN_ID } from '~/constants/money';

const { moneyAccountDeposit, moneyAccountWithdraw } = TransactionType;
/** The value of the pay controller's `PaymentOverride`, copied so that a list does not load that package. */
const MONEY_ACCOUNT_PAYS: PaymentOverride = 'moneyAccount';
const FAMILIES: { [Type in TransactionType]?: 'perps' | 'predict' } = {
  perpsDeposit: 'perps',
  perpsDepositAndOrder: 'perps',
  perpsWithdraw: 'perps',
  predictDeposit: 'predict',
  predictDepositAndOrder: 'predict',
  predictWithdraw: 'predict',
};
const WITHDRAWALS: readonly (TransactionType | undefined)[] = [
  TransactionType.perpsWithdraw,
  TransactionType.predictWithdraw,
];

/** The first call of this type in a batch. */
export const nestedTxWithType = (
  { nestedTransactions }: TransactionMeta,
  type: TransactionType,
): NestedTransaction | undefined => nestedTransactions?.find((nested) => nested.type === type);

const isOfType = (transaction: TransactionMeta, type: TransactionType) =>
  transaction.type === type || nestedTxWithType(transaction, type) !== undefined;

/** `deposit(address,uint256,uint256)` of the savings vault. */
const VAULT_DEPOSIT = '0x0efe6a8b';

/**
 * Whether a transaction deposits into the money account. The payment that funds a deposit has the same type but makes
 * no vault deposit.
 */
export const isMoneyDepositTx = ({ type, txParams, nestedTransactions = [] }: TransactionMeta) =>
  [...nestedTransactions, { type, data: txParams?.data }].some(
    (call) => call.type === moneyAccountDeposit && (!call.data || call.data.startsWith(VAULT_DEPOSIT)),
  );
export const isMoneyWithdrawTx = (transaction: TransactionMeta) => isOfType(transaction, moneyAccountWithdraw);

export const isKusdOnMoneyAccountChain = (address: string | undefined, chainId: string): boolean =>
  address !== undefined &&
  chainId.toLowerCase() === MONEY_ACCOUNT_CHAIN_ID &&
  isSameAddress(address, KUSD_TOKEN_ADDRESS);

/** Whether a transaction moves money between the money account and perps or predictions, and which of the two. */
export function perpsPredictServiceFamily(transaction: TransactionMeta): 'perps' | 'predict' | undefined {
  const { chainId, paymentOverride, tokenAddress } = transaction.nembraPay ?? {};
  // The user's other accounts can hold kUSD on that chain too, so the payment override is checked as well.
  if (!chainId || paymentOverride !== MONEY_ACCOUNT_PAYS || !isKusdOnMoneyAccountChain(tokenAddress, chainId)) {
    return undefined;
  }
  return findTransferType(transaction)?.family;
}

/** Whether money goes from the money account to perps or predictions. */
export const isPerpsPredictMoneyDeposit = (transaction: TransactionMeta): boolean =>
  perpsPredictServiceFamily(transaction) !== undefined && !isWithdrawal(transaction);
/** Whether money returns from perps or predictions to the money account. */
export const isPerpsPredictMoneyWithdraw = (transaction: TransactionMeta): boolean =>
  perpsPredictServiceFamily(transaction) !== undefined && isWithdrawal(transaction);

const isWithdrawal = (transaction: TransactionMeta) => WITHDRAWALS.includes(findTransferType(transaction)?.type);

function findTransferType({ type, nestedTransactions = [] }: TransactionMeta) {
  for (const one of [type, ...nestedTransactions.map((nested) => nested.type)]) {
    const family = one && FAMILIES[one];
    if (family) return { type: one, family };
  }
  return undefined;
}
