/*
 * Completes local activity items with the recipient, token and amount that stand in the call data
 * or the receipt. The item passes through one function after another, and each returns it
 * untouched unless its type fits. Requests are read from the initial transaction, while results
 * such as the amount moved come from the primary one, which may differ. Items are copied and not
 * changed in place.
 */
import { isSameHex } from '@nembra/primitives';
import {
  parseStandardTokenTransactionData,
  type TransactionMeta,
  TransactionType,
} from '@nembra/transaction-controller';
import { isSpendingCapKind, markUnlimited, readSpendingCap } from '../approvals';
import { tokenTransferLogTopicHash } from '../constants';
import type { ActivityItem, LocalTransactionGroup } from '../types';
import { readWholeNumber, stringifyParsedTokenAmount, withoutAbsent } from '../values';
import { readSentAmount } from './readSentAmount';
import { getContractToken, getNativeTokenAmount, readTransferInformation } from './tokens';

/** Adds details to an item, or returns the same object if it doesn't apply. */
type Enricher = (item: ActivityItem, group: LocalTransactionGroup) => ActivityItem;

/** One function for each kind of call whose details are in its data or receipt. */
const ENRICHERS: Enricher[] = [enrichTokenTransferActivity, enrichApprovalActivity, enrichStakingDeposit];

export function enrichLocalActivity(item: ActivityItem, group: LocalTransactionGroup): ActivityItem {
  // Each function gets the result of the one before, so a type changed by the first is what the
  // later ones test.
  return ENRICHERS.reduce((enriched, enrich) => enrich(enriched, group), item);
}

function enrichTokenTransferActivity(item: ActivityItem, group: LocalTransactionGroup): ActivityItem {
  const { type, txParams } = group.initialTransaction;
  if (item.type !== 'send' || type === TransactionType.simpleSend) return item;
  const call = parseStandardTokenTransactionData(txParams.data);
  // Data that doesn't parse, or a call without a recipient, leaves the item as it was.
  if (typeof call?.args._to !== 'string') return item;
  // A plain transfer names no owner, so the sender stands in. A `transferFrom` can name somebody
  // else.
  const { _from: owner = txParams.from, _to: to, _value: value } = call.args;
  // Remove the token if the transfer moved another owner's money.
  if (!isSameHex(String(owner), txParams.from)) {
    const { token: _token, ...data } = item.data;
    return { ...item, type: 'contractInteraction', data };
  }
  // Only for names that start with "transfer" is the value taken as an amount. A
  // `safeTransferFrom` gives none here.
  const asked = call.name.startsWith('transfer') ? stringifyParsedTokenAmount(value) : undefined;
  // The amount read from the primary transaction wins, and the one in the call is used only if
  // that is absent.
  const amount = readSentAmount(group.primaryTransaction) ?? asked;
  // The call goes to the token contract itself, so `txParams.to` is the token and the recipient
  // comes from the arguments.
  const token = getContractToken(group, { address: txParams.to, direction: 'out', amount });
  return { ...item, data: withoutAbsent({ ...item.data, to, token }) };
}

function enrichApprovalActivity(item: ActivityItem, group: LocalTransactionGroup): ActivityItem {
  const approval = isSpendingCapKind(item.type) ? readSpendingCap(group.initialTransaction.txParams) : undefined;
  if (!approval) return item;
  const { amount, spender, tokenAddress } = approval;
  const token = getContractToken(group, { address: tokenAddress, direction: 'out', amount });
  const cap = markUnlimited(token, { ...approval, kind: item.type });
  // The item's `to` becomes the spender named in the approval, not the contract that was called.
  return { ...item, data: withoutAbsent({ ...item.data, to: spender, token: cap }) };
}

function enrichStakingDeposit(item: ActivityItem, group: LocalTransactionGroup): ActivityItem {
  const { initialTransaction, primaryTransaction } = group;
  if (item.type !== 'stake') return item;
  const noted = readTransferInformation(initialTransaction);
  // A noted contract address takes its amount with it, so the two sources are never mixed. Only
  // without one is the receipt searched.
  const { address, amount } = noted?.contractAddress
    ? { address: noted.contractAddress, amount: noted.amount }
    : (findStakingTokenTransfer(primaryTransaction) ?? {});
  // If no contract token results, the stake is shown in the chain's coin, with the value sent
  // along.
  const token =
    getContractToken(group, { address, amount, direction: 'out' }) ??
    getNativeTokenAmount(group, 'out', initialTransaction.txParams.value);
  // The data is built anew from token and fees, so other fields such as `to` are dropped.
  return { ...item, data: withoutAbsent({ token, fees: item.data.fees }) };
}

/** Finds the first token in the receipt that the sender transferred to the called contract. */
export function findStakingTokenTransfer({
  txParams,
  txReceipt,
}: TransactionMeta): { address: string; amount: string } | undefined {
  // An indexed address is padded on the left to 32 bytes, so its last 40 hex digits are the
  // address.
  const holds = (topic: string | undefined, address: string | undefined) =>
    topic !== undefined && isSameHex(`0x${topic.slice(-40)}`, address);
  for (const { address, topics, data } of txReceipt?.logs ?? []) {
    const [event, from, to] = topics;
    const amount = readWholeNumber(data);
    // Both ends must match, because a receipt can also list transfers between other parties, or of
    // tokens coming back to the sender.
    const isDeposit =
      isSameHex(event, tokenTransferLogTopicHash) && holds(from, txParams.from) && holds(to, txParams.to);
    // A zero amount still counts as a deposit, and only unreadable data moves the search to the
    // next log.
    if (isDeposit && amount !== undefined) return { address: address.toLowerCase(), amount: String(amount) };
  }
  return undefined;
}
