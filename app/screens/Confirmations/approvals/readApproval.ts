import type { Hex } from '@nembra/primitives';
import type { NestedTransaction } from '@nembra/transaction-controller';
import { decodeFunctionData, parseAbi } from 'viem';
import { getFourByteSignature } from '~/util/transactions';
import {
  APPROVAL_4BYTE_SELECTORS,
  ApproveMethod,
  SIGNATURE_INCREASE_ALLOWANCE,
  SIGNATURE_LEGACY,
  SIGNATURE_PERMIT2,
} from './constants';

export type Approval = {
  approveMethod: ApproveMethod;
  tokenAddress: Hex;
  spender: Hex;
  /** The amount in the smallest unit, the id of a collectible, or zero for "no longer" of a whole collection. */
  value: bigint;
};

const ABI = parseAbi([
  SIGNATURE_LEGACY,
  SIGNATURE_PERMIT2,
  SIGNATURE_INCREASE_ALLOWANCE,
  'function decreaseAllowance(address,uint256)',
  'function setApprovalForAll(address,bool)',
]);

const METHOD_BY_SELECTOR: Record<string, ApproveMethod> = {
  [APPROVAL_4BYTE_SELECTORS.APPROVE]: ApproveMethod.APPROVE,
  [APPROVAL_4BYTE_SELECTORS.ERC20_INCREASE_ALLOWANCE]: ApproveMethod.INCREASE_ALLOWANCE,
  [APPROVAL_4BYTE_SELECTORS.ERC20_DECREASE_ALLOWANCE]: ApproveMethod.DECREASE_ALLOWANCE,
  [APPROVAL_4BYTE_SELECTORS.SET_APPROVAL_FOR_ALL]: ApproveMethod.SET_APPROVAL_FOR_ALL,
  [APPROVAL_4BYTE_SELECTORS.PERMIT2_APPROVE]: ApproveMethod.PERMIT2_APPROVE,
};

const TWO_WORDS_LENGTH = 10 + 2 * 64;

/** The permission that a call gives or takes back; nothing for any other call. */
export function readApproval({ to, data }: Pick<NestedTransaction, 'to' | 'data'> = {}): Approval | undefined {
  const approveMethod = data && METHOD_BY_SELECTOR[getFourByteSignature(data)];
  if (!to || !approveMethod) return undefined;
  // Old contracts read missing bytes as zeros and any number as "yes": data that is off must not hide a permission.
  const padded = data.toLowerCase().padEnd(TWO_WORDS_LENGTH, '0') as Hex;
  try {
    const isPermit2 = approveMethod === ApproveMethod.PERMIT2_APPROVE;
    const readable: Hex = isPermit2 ? padded : `${APPROVAL_4BYTE_SELECTORS.APPROVE}${padded.slice(10)}`;
    const { args } = decodeFunctionData({ abi: ABI, data: readable });
    if (args.length === 4) return { approveMethod, tokenAddress: args[0], spender: args[1], value: args[2] };
    return { approveMethod, tokenAddress: to, spender: args[0], value: BigInt(args[1]) };
  } catch {
    return undefined;
  }
}
