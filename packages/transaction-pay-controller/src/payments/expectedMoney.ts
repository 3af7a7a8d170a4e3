import { withTimeLimit } from '@nembra/controller-host';
import {
  type Arrival,
  type BalanceNote,
  findArrival,
  LEAST_REFUND_PERCENT,
  noteBalance,
  readTransfers,
  sumArrivals,
} from '@nembra/network-controller';
import { type Hex, isSameHex, ZERO_ADDRESS } from '@nembra/primitives';
import { sumSpentCoins } from '@nembra/transaction-controller';
import { CHAIN_ID_HYPERCORE } from '../constants';
import type { TransactionPayControllerMessenger, TransactionPayQuote } from '../types';
import { projectLogger } from '../utils/log';
import { findNode } from '../utils/rpc';
import { isNativeToken } from '../utils/tokens';
import { claimMoney, type Payment } from './claimMoney';
import { noteLedger, sumLedgerArrivals } from './exchangeLedger';
import type { Expectation, ExpectedMoney } from './expectation';

const NOTE_LIMIT_MS = 3_000;
/** Providers round what they pay out. */
const LEAST_ARRIVAL_PERCENT = 98n;

/** Describes the money that a payment will bring. Store it before the payment can leave. */
export async function describeExpectation(
  { arrival, request, sourceAmount }: TransactionPayQuote,
  refundTo: Hex,
  messenger: TransactionPayControllerMessenger,
): Promise<Expectation> {
  const { isHyperliquidSource, sourceChainId, sourceTokenAddress: token } = request;
  const chainId = isHyperliquidSource ? CHAIN_ID_HYPERCORE : sourceChainId;
  const [refund, noted] = await Promise.all([
    withBalance({ account: refundTo, chainId, token, amount: sourceAmount.raw }, messenger),
    arrival && withBalance(arrival, messenger),
  ]);
  return { refund, ...(noted && { arrival: noted }) };
}

export async function withBalance(
  money: ExpectedMoney,
  messenger: TransactionPayControllerMessenger,
): Promise<ExpectedMoney> {
  const question = toQuestion(money, messenger);
  const looking = isOnExchange(money) ? noteLedger(money.account, messenger) : question && noteBalance(question);
  // A slow node must not delay the payment: the provider can still name its transaction.
  const note =
    looking &&
    (await withTimeLimit<BalanceNote, undefined>(looking, NOTE_LIMIT_MS, () => undefined).catch(() => undefined));
  return { ...money, ...(note && { note }) };
}

/**
 * Whether the arrival, or the refund, is there: by the hash of its transaction, or else by the balance. Undefined if
 * the wallet has no node for the chain, or does not know the earlier balance. `isDenied`: the provider reports
 * another result.
 */
export async function hasCome(
  end: keyof Expectation,
  expectation: Expectation,
  hashes: readonly string[],
  payment: Payment,
  { isDenied }: { isDenied?: boolean } = {},
): Promise<boolean | undefined> {
  const { messenger } = payment;
  const money = expectation[end];
  if (!money) return undefined;
  const { account, note } = money;
  const least = getLeast(end, money);
  if (isOnExchange(money)) {
    if (!note) return undefined;
    const arrived = await sumLedgerArrivals(account, note, messenger);
    return claimMoney(end, { arrived, isDenied, least, money }, payment);
  }
  if (!toQuestion(money, messenger)) return undefined;
  if (await hasBrought(end, expectation, hashes, payment)) return true;
  if (!note) return hashes.length > 0 ? false : undefined;
  const arrived = await sumMoney({ ...money, note }, messenger);
  projectLogger('Looked for money on its chain', { end, arrived, least });
  return claimMoney(end, { arrived, isDenied, least, money }, payment);
}

/** Whether one of the transactions brought the money. The balance alone may have grown for another reason. */
export async function hasBrought(
  end: keyof Expectation,
  { [end]: money }: Expectation,
  hashes: readonly string[],
  payment: Payment,
): Promise<boolean> {
  if (!money || isOnExchange(money)) return false;
  for (const hash of hashes.filter((one) => one.length === 66)) {
    const { amount: arrived = 0n, blockNumber = '0x0' } = (await findMoney(money, hash, payment.messenger)) ?? {};
    // An older transaction belongs to another payment.
    const isLater = !money.note || BigInt(blockNumber) > BigInt(money.note.block);
    if (isLater && claimMoney(end, { arrived, hash, least: getLeast(end, money), money }, payment)) return true;
  }
  return false;
}

const getLeast = (end: keyof Expectation, { amount }: ExpectedMoney): bigint =>
  (BigInt(amount) * (end === 'refund' ? LEAST_REFUND_PERCENT : LEAST_ARRIVAL_PERCENT)) / 100n;

/**
 * Whether the payment's money has left: for tokens by the transactions said to have taken them, for coins by the
 * balance. True for the exchange, which has already confirmed the transfer, and for a chain without a node.
 */
export async function hasLeft(
  money: ExpectedMoney,
  hashes: readonly string[],
  messenger: TransactionPayControllerMessenger,
): Promise<boolean> {
  const { account, amount, note, token } = money;
  const question = isOnExchange(money) ? undefined : toQuestion(money, messenger);
  if (!question) return true;
  if (question.token === ZERO_ADDRESS) {
    return note !== undefined && (await sumMoney({ ...money, note }, messenger)) <= -BigInt(amount);
  }
  const found = await Promise.all(hashes.map((txHash) => readTransfers(question.provider, txHash)));
  return found.some((one) => {
    // An older transaction belongs to another payment.
    const isLater = one && (!note || BigInt(one.blockNumber) > BigInt(note.block));
    return isLater && one.transfers.some((part) => isSameHex(part.token, token) && isSameHex(part.from, account));
  });
}

/** How much of the money a transaction brought. Undefined while the chain does not show it. */
export async function findMoney(
  money: Pick<ExpectedMoney, 'account' | 'chainId' | 'token'>,
  txHash: string,
  messenger: TransactionPayControllerMessenger,
): Promise<Arrival | undefined> {
  const question = toQuestion(money, messenger);
  return question && findArrival({ ...question, txHash });
}

/** The change of the account's balance since it was noted, not counting what it spent otherwise. */
export async function sumMoney(
  money: ExpectedMoney & { note: BalanceNote },
  messenger: TransactionPayControllerMessenger,
): Promise<bigint> {
  const question = toQuestion(money, messenger);
  if (!question) throw new Error('The network is not known any more');
  const { note } = money;
  const { transactions } = messenger.call('TransactionController:getState');
  return sumArrivals({ ...question, note, spentCoins: sumSpentCoins(transactions, { ...money, since: note.block }) });
}

/** A custom network may use the exchange's id, but the wallet never pays there. */
const isOnExchange = ({ chainId }: ExpectedMoney): boolean => chainId === CHAIN_ID_HYPERCORE;

function toQuestion(
  { account, chainId, token }: Pick<ExpectedMoney, 'account' | 'chainId' | 'token'>,
  messenger: TransactionPayControllerMessenger,
) {
  const provider = findNode(messenger, chainId);
  return provider && { provider, account, token: isNativeToken(chainId, token) ? ZERO_ADDRESS : token };
}
