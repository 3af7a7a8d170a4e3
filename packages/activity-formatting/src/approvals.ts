import type { Hex } from '@nembra/primitives';
import { parseStandardTokenTransactionData } from '@nembra/transaction-controller';
import { decodeFunctionData, parseAbi } from 'viem';
import { permit2ApproveMethodId } from './constants';
import type { ActivityKind } from './types';
import { readWholeNumber, stringifyParsedTokenAmount } from './values';

const PERMIT2_ABI = parseAbi(['function approve(address token, address spender, uint160 amount, uint48 expiration)']);
const SPENDING_CAP_KINDS: readonly ActivityKind[] = ['approveSpendingCap', 'increaseSpendingCap', 'revokeSpendingCap'];

/** More whole tokens than this is no limit that anybody means. */
const UNLIMITED_WHOLE_TOKENS = 10n ** 15n;

export type Approval = {
  kind: ActivityKind;
  spender: string;
  /** Absent where a whole collection is approved. */
  amount?: string;
  /** Where the token is not the called contract. */
  tokenAddress?: string;
};

/** What call data allows to whom; nothing for any other call. */
export function readApproval(data: string | undefined): Approval | undefined {
  if (data?.startsWith(permit2ApproveMethodId)) return readPermit2Approval(data as Hex);
  const { name, args = {} } = parseStandardTokenTransactionData(data) ?? {};
  if (name === 'setApprovalForAll') {
    return { kind: args._approved ? 'approveSpendingCap' : 'revokeSpendingCap', spender: String(args._operator) };
  }
  if (name !== 'approve' && name !== 'increaseAllowance') return undefined;
  const amount = stringifyParsedTokenAmount(args._value);
  const kind = name === 'approve' ? getKindOfCap(amount) : 'increaseSpendingCap';
  return { kind, spender: String(args._spender), amount };
}

export function isSpendingCapKind(kind: ActivityKind): boolean {
  return SPENDING_CAP_KINDS.includes(kind);
}

export function isUnlimitedApprovalAmount(amount: string | undefined, decimals = 18): boolean {
  return (readWholeNumber(amount) ?? 0n) >= UNLIMITED_WHOLE_TOKENS * 10n ** BigInt(decimals);
}

function readPermit2Approval(data: Hex): Approval | undefined {
  try {
    const [tokenAddress, spender, amount] = decodeFunctionData({ abi: PERMIT2_ABI, data }).args;
    return { kind: getKindOfCap(String(amount)), spender, amount: String(amount), tokenAddress };
  } catch {
    return undefined;
  }
}

function getKindOfCap(amount: string | undefined): ActivityKind {
  return amount === '0' ? 'revokeSpendingCap' : 'approveSpendingCap';
}
