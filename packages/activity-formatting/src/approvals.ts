import { toChecksumAddress } from '@nembra/primitives';
import { ApproveMethod, readApproval, type TransactionParams } from '@nembra/transaction-controller';
import type { ActivityKind } from './types';
import { readWholeNumber } from './values';

const SPENDING_CAP_KINDS: readonly ActivityKind[] = ['approveSpendingCap', 'increaseSpendingCap', 'revokeSpendingCap'];

/** More whole tokens than this is no limit that anybody means. */
const UNLIMITED_WHOLE_TOKENS = 10n ** 15n;

export type SpendingCap = {
  kind: ActivityKind;
  spender: string;
  /** Absent where a whole collection is approved. */
  amount?: string;
  tokenAddress: string;
};

/** What a call allows to whom; nothing for any other call, and for one that does more. */
export function readSpendingCap(params: TransactionParams): SpendingCap | undefined {
  const approval = readApproval(params);
  const kind = approval?.isAlone && getKindOfApproval(approval.approveMethod, approval.value);
  if (!kind) return undefined;
  const { approveMethod, spender, tokenAddress, value } = approval;
  const amount = approveMethod === ApproveMethod.SET_APPROVAL_FOR_ALL ? undefined : String(value);
  return { kind, spender: toChecksumAddress(spender), amount, tokenAddress };
}

/** A limit that is only lowered has no kind of its own. */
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
