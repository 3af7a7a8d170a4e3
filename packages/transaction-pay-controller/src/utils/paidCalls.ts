import { decodeTokenTransfer, encodeTokenTransfer } from '@nembra/network-controller';
import { type Hex, isSameHex } from '@nembra/primitives';
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { hasPayType } from './transactions';

/** The exchange's deposit contract on Arbitrum. */
const PERPS_BRIDGE_ADDRESS = '0x2df1c51e09aecf9cacb7bc98cb1742757f163df7';

type Call = { to?: Hex; data?: Hex };
type Transfer = { token: Hex; recipient: Hex; amount: bigint };

/** The transaction's only call; for a batch, the account's call to itself that runs the whole batch. */
export function getSingleCall({ nestedTransactions = [], txParams }: TransactionMeta): Call {
  const [only] = nestedTransactions;
  return nestedTransactions.length === 1 && only ? only : txParams;
}

export const getSingleTransactionData = (transaction: TransactionMeta): Hex | undefined =>
  getSingleCall(transaction).data;

/** For a batch, the type that it was made for. */
export function getEffectiveTransactionType({
  nestedTransactions = [],
  type,
}: Pick<TransactionMeta, 'nestedTransactions' | 'type'>): TransactionType | undefined {
  if (type !== TransactionType.batch) return type;
  return nestedTransactions.find((call) => call.type && !STEP_TYPES.includes(call.type))?.type ?? type;
}

const STEP_TYPES: readonly TransactionType[] = [
  TransactionType.contractInteraction,
  TransactionType.tokenMethodApprove,
  TransactionType.tokenMethodTransfer,
];

/** The token transfer that the call makes, if it does nothing else. */
export function readTokenTransfer({ to, data }: Call): Transfer | undefined {
  const transfer = decodeTokenTransfer(data);
  return to && transfer && { token: to, ...transfer };
}

/**
 * Whether the transaction can be paid with a whole balance, whatever its exact amount. A call prepared for a fixed
 * amount cannot, except for the money account's deposit, which is prepared again for what has arrived.
 */
export const takesAnyAmount = (transaction: TransactionMeta): boolean =>
  paysPerpsBridge(transaction) ||
  readTokenTransfer(getSingleCall(transaction)) !== undefined ||
  hasPayType(transaction, [TransactionType.moneyAccountDeposit]);

export const buildTransferData = (recipient: Hex, amount: string | bigint): Hex =>
  encodeTokenTransfer(recipient, BigInt(amount));

/**
 * Whether the transaction deposits at the exchange's bridge. The bridge credits the sender of the money, so a provider
 * must never send it.
 */
export function paysPerpsBridge({ nestedTransactions = [], txParams }: TransactionMeta): boolean {
  const bridge = PERPS_BRIDGE_ADDRESS.slice(2).toLowerCase();
  return [txParams, ...nestedTransactions].some(
    ({ to, data }) => isSameHex(to, PERPS_BRIDGE_ADDRESS) || Boolean(data?.toLowerCase().includes(bridge)),
  );
}
