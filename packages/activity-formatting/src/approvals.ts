import { toChecksumAddress } from '@nembra/primitives';
import { ApproveMethod, readApproval, type TransactionParams } from '@nembra/transaction-controller';
import type { ActivityItem, ActivityKind, ActivityTokenAmount } from './types';
import { readWholeNumber } from './values';

const SPENDING_CAP_KINDS: readonly ActivityKind[] = ['approveSpendingCap', 'increaseSpendingCap', 'revokeSpendingCap'];

/** Approvals of at least this many whole tokens count as unlimited. */
const UNLIMITED_WHOLE_TOKENS = 10n ** 15n;

export type SpendingCap = {
  kind: ActivityKind;
  spender: string;
  /** Absent if a whole collection is approved. */
  amount?: string;
  tokenAddress: string;
};

/** Reads an approval; undefined for any other call, and for one that does more. */
export function readSpendingCap(params: TransactionParams): SpendingCap | undefined {
  const approval = readApproval(params);
  const kind = approval?.isAlone && getKindOfApproval(approval.approveMethod, approval.value);
  if (!kind) return undefined;
  const { approveMethod, spender, tokenAddress, value } = approval;
  const amount = approveMethod === ApproveMethod.SET_APPROVAL_FOR_ALL ? undefined : String(value);
  return { kind, spender: toChecksumAddress(spender), amount, tokenAddress };
}

/** Marks the token of a spending cap as unlimited if it is. */
export function markUnlimited(
  token: ActivityTokenAmount | undefined,
  { kind, amount }: SpendingCap,
): ActivityTokenAmount | undefined {
  const isUnlimited =
    amount === undefined ? kind === 'approveSpendingCap' : isUnlimitedApprovalAmount(amount, token?.decimals);
  return token && isUnlimited ? { ...token, isUnlimitedApproval: true } : token;
}

/** Adds spender and amount from the call to a reported approval, because the accounts service leaves out both. */
export function withApprovalCall(item: ActivityItem, call: TransactionParams): ActivityItem {
  const cap = readSpendingCap(call);
  const { token } = item.data;
  if (!cap || !token) return item;
  const amount = token.decimals === undefined ? undefined : cap.amount;
  const shown = markUnlimited({ ...token, ...(amount !== undefined && { amount }) }, cap);
  return { ...item, type: cap.kind, data: { ...item.data, to: cap.spender, token: shown } } as ActivityItem;
}

/** The kind of an approval; undefined for one that only lowers the limit. */
export function getKindOfApproval(method: ApproveMethod, value?: bigint): ActivityKind | undefined {
  if (method === ApproveMethod.DECREASE_ALLOWANCE) return undefined;
  if (method === ApproveMethod.INCREASE_ALLOWANCE) return 'increaseSpendingCap';
  return value === 0n ? 'revokeSpendingCap' : 'approveSpendingCap';
}

export function isSpendingCapKind(kind: ActivityKind): boolean {
  return SPENDING_CAP_KINDS.includes(kind);
}

export function isUnlimitedApprovalAmount(amount: string | undefined, decimals = 18): boolean {
  return (readWholeNumber(amount) ?? 0n) >= UNLIMITED_WHOLE_TOKENS * 10n ** BigInt(decimals);
}
