import { correctedNow } from '@nembra/controller-host';
import { type Hex, isSameHex, ZERO_ADDRESS } from '@nembra/primitives';
import { checkSpent, type TransactionMeta } from '@nembra/transaction-controller';
import * as v from 'valibot';
import { CHAIN_ID_HYPERCORE, POLYGON_PUSD_ADDRESS } from '../constants';
import type { TransactionPayControllerMessenger, TransactionPayQuote } from '../types';
import { projectLogger } from '../utils/log';
import { isNativeToken } from '../utils/tokens';
import { listLedgerDepartures, toLedgerUnits } from './exchangeLedger';
import { type ExpectedMoney, findCurrentPart, MoneySchema } from './expectation';

/** A relay may send a payment some minutes after it was handed over, when the next request is already open. */
const RELAY_LAG_MS = 5 * 60_000;
/** Two quotes for the same exact output can differ a little in their input. */
const TOLERANCE_PERCENT = 10n;

/** The journal of a payment. Without a batch it has no transactions of its own: a service sends it. */
const JournalSchema = v.object({
  batch: v.optional(v.object({ batchId: v.string() })),
  expectation: v.object({ refund: MoneySchema }),
});

/**
 * Fetches data for `checkNotPaidElsewhere` while the user decides, to shorten the wait after they agree.
 */
export async function preparePaymentCheck(
  { request }: TransactionPayQuote,
  transaction: TransactionMeta,
  messenger: TransactionPayControllerMessenger,
): Promise<void> {
  if (transaction.nembraPay?.fiat || request.isHyperliquidSource) return;
  const account = await getPayer(request, messenger);
  const question = { account, chainId: request.sourceChainId, since: getTimeOfQuestion(transaction) };
  await messenger.call('TransactionController:prepareSpendingCheck', question);
}

/**
 * Throws a `NoLongerDueError` when another device with this account has spent as much since the user was asked. That
 * device may have shown the same request with other quotes, so only the amounts can be compared.
 */
export async function checkNotPaidElsewhere(
  { request, sourceAmount }: TransactionPayQuote,
  transaction: TransactionMeta,
  messenger: TransactionPayControllerMessenger,
): Promise<void> {
  // Money bought for this payment is always used for it, however long the purchase took.
  if (transaction.nembraPay?.fiat) return;
  const { from, isHyperliquidSource, isPolymarketDepositWallet, sourceTokenAddress: token } = request;
  const chainId = isHyperliquidSource ? CHAIN_ID_HYPERCORE : request.sourceChainId;
  const account = await getPayer(request, messenger);
  const since = getTimeOfQuestion(transaction);
  const ownAmounts = listRelayed({ account, chainId, token }, transaction, messenger);
  if (isHyperliquidSource) {
    const spent = await listLedgerDepartures(from, since, messenger).catch((error) => {
      projectLogger('The exchange does not tell what other devices have spent', error);
      return [];
    });
    checkSpent({ amount: toLedgerUnits(sourceAmount.human), ownAmounts, spent, tolerancePercent: TOLERANCE_PERCENT });
    return;
  }
  const paidToken = isPolymarketDepositWallet ? POLYGON_PUSD_ADDRESS : token;
  await messenger.call('TransactionController:checkNotSpentSince', {
    account,
    amount: BigInt(sourceAmount.raw),
    chainId,
    ownAmounts,
    since,
    tolerancePercent: TOLERANCE_PERCENT,
    token: isNativeToken(chainId, paidToken) ? ZERO_ADDRESS : paidToken,
  });
}

const getPayer = async (
  { from, isPolymarketDepositWallet }: TransactionPayQuote['request'],
  messenger: TransactionPayControllerMessenger,
): Promise<Hex> =>
  isPolymarketDepositWallet
    ? messenger.call('TransactionPayController:polymarketGetDepositWalletAddress', { eoa: from })
    : from;

/** The phone's clock measures how long ago the request was made; the corrected time tells when that was. */
const getTimeOfQuestion = ({ time }: TransactionMeta): number => correctedNow() - Math.abs(Date.now() - time);

/** What this phone has paid since then in transactions that it does not know, or not yet. */
function listRelayed(
  { account, chainId, token }: Pick<ExpectedMoney, 'account' | 'chainId' | 'token'>,
  asked: TransactionMeta,
  messenger: TransactionPayControllerMessenger,
): bigint[] {
  const { transactions } = messenger.call('TransactionController:getState');
  const isWithRelay = ({ batchId: id }: { batchId: string }) =>
    transactions.some(({ batchId, hash, relay }) => batchId === id && relay && !hash);
  return transactions.flatMap(({ id, nembraPay, relay }) => {
    const { output, success } = v.safeParse(JournalSchema, findCurrentPart(nembraPay?.progress));
    // Both times come from the phone's clock, so they can be compared.
    if (id === asked.id || !success || !relay || relay.time < asked.time - RELAY_LAG_MS) return [];
    const { batch, expectation } = output;
    if (batch && !isWithRelay(batch)) return [];
    const { refund } = expectation;
    const isSame = refund.chainId === chainId && isSameHex(refund.account, account) && isSameHex(refund.token, token);
    return isSame ? [BigInt(refund.amount)] : [];
  });
}
