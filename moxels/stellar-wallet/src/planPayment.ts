/*
 * Works out what an account can spend and builds its payments. readMeans is the base: it combines
 * the ledger, the fee, the account and the pending transactions into the next sequence number and
 * the free amounts, which planPayment and other planners check before they call write. Amounts are
 * bigints in the smallest unit, and whatever prevents a payment is thrown as a Refusal.
 */
import {
  say as coreSay,
  describe,
  type PaymentOrder,
  type Plan,
  Refusal,
  type SentTransaction,
  toFigure,
} from '@nembra/chain-moxel';
import { toTokenMinimalUnit } from '@nembra/primitives';
import { utf8ToBytes } from '@noble/hashes/utils';
import { coin, readTokenId, type Token } from './assets';
import type { Account, Horizon, Ledger } from './horizon';
import { say } from './texts';
import {
  HIGHEST_MEMO,
  LONGEST_MEMO,
  type Memo,
  type Operation,
  readUse,
  toUse,
  writeTransaction,
} from './transactions';

/** Long enough for a slow connection, and short enough to know soon that the transaction was never accepted. */
export const LIFE_SECONDS = 180;

type Order = Pick<PaymentOrder, 'account' | 'asset' | 'pending'>;

/** The account's next sequence number, and its balance after all pending payments. */
export async function readMeans(horizon: Horizon, { account: { address }, asset, pending }: Order) {
  // These two do not depend on each other. The account has to wait, since its reserve is
  // calculated from the ledger.
  const [ledger, fee] = await Promise.all([horizon.fetchLedger(), horizon.fetchFee()]);
  const account = await horizon.findAccount(address, ledger);
  // Two base reserves are the minimum balance of an account without further entries.
  if (!account)
    throw new Refusal('insufficient-balance', say('notOpen', { least: describe(coin, 2n * ledger.baseReserve) }));
  // Keeps the transactions that the network can still accept. Those with a used number are already
  // part of the account's balance and would be subtracted twice; expired ones free their amount
  // and their number.
  const open = pending.filter(({ uses = [], validUntil = Infinity }) => {
    const isNumbered = uses.some((use) => readUse(use) > account.sequence);
    return isNumbered && validUntil >= ledger.closedAt;
  });
  const numbers = open.flatMap(({ uses = [] }) => uses.map(readUse));
  // The highest number in use, or the account's own if nothing is open. At sequence 100 with 101
  // and 102 pending, the next is 103. The comparison returns plain numbers because sort cannot use
  // a bigint difference.
  const [last = account.sequence] = [account.sequence, ...numbers].sort((a, b) => (a < b ? 1 : -1));
  const sequence = last + 1n;
  const token = readTokenId(asset.id);
  const line = token && findLine(account, token);
  const has = token ? (line ? line.balance - line.promised : 0n) : account.coins - account.reserve - fee;
  // Coins that remain after the reserve, this fee and the pending payments. It may be negative,
  // which tells callers that the fee is not covered, also when a token is sent. For example,
  // 50,000,000 coins, 10,000,000 reserve, 100 fee and 5,000,000 pending leave 34,999,900.
  const free = account.coins - account.reserve - fee - sumPending(open, coin);
  const spendable = token ? has - sumPending(open, asset) : free;
  return { ledger, fee, account, open, sequence, token, line, free, spendable: spendable > 0n ? spendable : 0n };
}

export const findLine = ({ lines }: Pick<Account, 'lines'>, { code, issuer }: Token) =>
  lines.find((line) => line.code === code && line.issuer === issuer);

function sumPending(pending: readonly SentTransaction[], { id, decimals }: PaymentOrder['asset']): bigint {
  const taken = pending.flatMap(({ record }) => [
    ...record.from.map((side) => side.asset),
    ...record.fees.map((fee) => fee.asset),
  ]);
  // Fees count for their own asset, so a pending token payment still lowers the free coins.
  // Records hold decimal amounts, which are converted before they are added.
  return taken.reduce((sum, one) => (one?.type === id ? sum + toTokenMinimalUnit(one.amount, decimals) : sum), 0n);
}

export async function fetchSpendable(horizon: Horizon, order: Order): Promise<bigint> {
  const { free, fee, spendable, token } = await readMeans(horizon, order);
  // A token payment needs coins for its fee. For the coin itself, the same shortage shows as a
  // spendable amount of zero.
  if (token && free < 0n) throw shortForFee(fee);
  return spendable;
}

export async function planPayment(
  horizon: Horizon,
  { account, asset, to, memo: typed, memoKind, pending, ...order }: PaymentOrder,
): Promise<Plan> {
  const means = await readMeans(horizon, { account, asset, pending });
  const { ledger, fee, sequence, token, free, spendable } = means;
  const recipient = await horizon.findAccount(to, ledger);
  const memo = typed ? toMemo(typed, memoKind) : undefined;
  // The comparison is with undefined because the number memo 0 is valid although it is falsy.
  if (memo === undefined && recipient?.needsMemo) throw new Refusal('invalid-memo', say('needsMemo'));
  // The fee and the reserve are already taken off, so "max" can be sent as it is.
  const amount = order.amount === 'max' ? spendable : order.amount;
  if (token && free < 0n) throw shortForFee(fee);
  if (amount <= 0n || amount > spendable) {
    throw new Refusal(
      'insufficient-balance',
      coreSay('insufficientBalance', { balance: toFigure(asset, spendable), symbol: asset.symbol }),
    );
  }
  // An account can be created only once, and a pending payment may already do it.
  const isOpening = !token && means.open.some(({ record }) => record.to.some(({ address }) => address === to));
  // While the opening payment is pending, the recipient is still not found, and a small second
  // payment would be refused for no reason.
  if (!isOpening) checkCanReceive({ asset, to, amount, token, recipient, ledger });
  // Only coins can reach createAccount, since the check above has already refused a token for a
  // recipient that is not open.
  const operation: Operation =
    recipient || isOpening ? { type: 'payment', to, token, amount } : { type: 'createAccount', to, amount };
  return {
    ...write({ account, ledger, fee, sequence, memo, operation }),
    sends: [{ asset, amount, address: to }],
    ...(typeof memo === 'string' && { memo }),
    ...(typeof memo === 'bigint' && { details: [{ label: say('numberMemo'), value: `${memo}` }] }),
  };
}

/** Builds the part of a plan that all of the wallet's own transactions share. */
export function write({
  account,
  ledger,
  ...draft
}: Omit<Parameters<typeof writeTransaction>[0], 'source' | 'validUntil'> & {
  account: { address: string };
  ledger: Ledger;
}) {
  // Counted from the network's time and not the device's clock: a ledger closed at 1,000 gives
  // 1,180.
  const validUntil = ledger.closedAt + LIFE_SECONDS;
  const unsigned = writeTransaction({ source: account.address, validUntil, ...draft });
  // The sequence number and time limit travel with the plan, since readMeans and fetchOutcome
  // judge a transaction by them.
  return { unsigned, fee: draft.fee, uses: [toUse(draft.sequence)], validUntil };
}

type Receipt = {
  asset: PaymentOrder['asset'];
  to: string;
  amount: bigint;
  token?: Token;
  recipient?: Account;
  ledger: Ledger;
};

export function checkCanReceive({ asset, to, amount, token, recipient, ledger }: Receipt): void {
  const { symbol } = asset;
  const least = 2n * ledger.baseReserve;
  if (!token) {
    // Coins sent to a missing account open it, so they must cover its minimum balance. With a base
    // reserve of 5,000,000 units that is 10,000,000.
    if (!recipient && amount < least)
      throw new Refusal('too-small', say('opensRecipient', { least: describe(coin, least) }));
    return;
  }
  // Comes before the trustline check, because an issuer has no trustline for its own token and
  // would get a misleading message.
  if (to === token.issuer) throw new Refusal('recipient-cannot-receive', say('toIssuer', { symbol }));
  if (!recipient) throw new Refusal('recipient-cannot-receive', say('recipientNotOpen', { symbol }));
  const line = findLine(recipient, token);
  // Covers both a missing trustline and one that the issuer has not authorized.
  if (!line?.isAuthorized) throw new Refusal('recipient-cannot-receive', say('noTrustLine', { symbol }));
  if (line.room < amount) throw new Refusal('recipient-cannot-receive', say('noRoom', { symbol }));
}

function toMemo(typed: string, kind: PaymentOrder['memoKind']): Memo {
  if (kind === 'number') {
    // The pattern is tested first, so BigInt gets only digits and cannot throw.
    if (!/^\d{1,20}$/.test(typed) || BigInt(typed) > HIGHEST_MEMO) throw new Refusal('invalid-memo', say('noNumber'));
    return BigInt(typed);
  }
  // The limit counts UTF-8 bytes and not characters: "é" takes two.
  if (utf8ToBytes(typed).length > LONGEST_MEMO) {
    throw new Refusal('invalid-memo', say('memoTooLong', { longest: LONGEST_MEMO }));
  }
  return typed;
}

export const shortForFee = (fee: bigint): Refusal =>
  new Refusal('insufficient-for-fee', coreSay('insufficientForFee', { fee: toFigure(coin, fee), symbol: coin.symbol }));
