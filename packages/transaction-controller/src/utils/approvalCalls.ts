import { type Hex, PERMIT2_ADDRESS } from '@nembra/primitives';

export const ApproveMethod = {
  APPROVE: 'approve',
  INCREASE_ALLOWANCE: 'increaseAllowance',
  DECREASE_ALLOWANCE: 'decreaseAllowance',
  SET_APPROVAL_FOR_ALL: 'setApprovalForAll',
  PERMIT2_APPROVE: 'permit2Approve',
} as const;
export type ApproveMethod = (typeof ApproveMethod)[keyof typeof ApproveMethod];

type ApprovalCall = {
  signature: string;
  method: ApproveMethod;
  callsSpender?: true;
  isOfLender?: true;
  /** The index of the amount, or of the yes or no. */
  amountIndex?: number;
  /** If absent, the spender stands before the amount. */
  spenderIndex?: number;
  /** The call has no amount: it always gives everything. */
  givesAll?: true;
};

/** Every call that grants or revokes a permission, by its first four bytes. The whole wallet reads this table. */
export const APPROVAL_CALLS: Readonly<Record<string, ApprovalCall>> = {
  '0x095ea7b3': { signature: 'approve(address,uint256)', method: 'approve' },
  '0xcae9ca51': { signature: 'approveAndCall(address,uint256,bytes)', method: 'approve', callsSpender: true },
  '0x3177029f': { signature: 'approveAndCall(address,uint256)', method: 'approve', callsSpender: true },
  '0x39509351': { signature: 'increaseAllowance(address,uint256)', method: 'increaseAllowance' },
  '0xd73dd623': { signature: 'increaseApproval(address,uint256)', method: 'increaseAllowance' },
  '0xa457c2d7': { signature: 'decreaseAllowance(address,uint256)', method: 'decreaseAllowance' },
  '0x66188463': { signature: 'decreaseApproval(address,uint256)', method: 'decreaseAllowance' },
  '0xa22cb465': { signature: 'setApprovalForAll(address,bool)', method: 'setApprovalForAll' },
  // Lending protocols: the right to borrow against an account's savings, and the right to all of them.
  '0xc04a8a10': { signature: 'approveDelegation(address,uint256)', method: 'approve' },
  '0x110496e5': { signature: 'allow(address,bool)', method: 'setApprovalForAll', isOfLender: true },
  '0xeecea000': { signature: 'setAuthorization(address,bool)', method: 'setApprovalForAll', isOfLender: true },
  '0x9f5c462a': {
    signature: 'setAccountOperator(address,address,bool)',
    method: 'setApprovalForAll',
    isOfLender: true,
    amountIndex: 2,
  },
  '0xc14c11bf': {
    signature: 'setOperator(bytes19,address,uint256)',
    method: 'setApprovalForAll',
    isOfLender: true,
    amountIndex: 2,
  },
  // Tokens of ERC-777 and ERC-6909: the right to all of an account's tokens.
  '0x959b8c3f': {
    signature: 'authorizeOperator(address)',
    method: 'setApprovalForAll',
    isOfLender: true,
    givesAll: true,
  },
  '0x558a7297': { signature: 'setOperator(address,bool)', method: 'setApprovalForAll', isOfLender: true },
  // Tokens of ERC-6909: an amount of the token with the id that stands between spender and amount.
  '0x426a8493': { signature: 'approve(address,uint256,uint256)', method: 'approve', amountIndex: 2, spenderIndex: 0 },
  // Permit2 holds allowances for many tokens, and its first argument is the token.
  '0x87517c45': { signature: 'approve(address,address,uint160,uint48)', method: 'permit2Approve', amountIndex: 2 },
};

export type Approval = {
  approveMethod: ApproveMethod;
  tokenAddress: Hex;
  spender: Hex;
  /**
   * The amount in the smallest unit, the id of a collectible, or zero when a permission for a whole collection is
   * revoked.
   */
  value: bigint;
  /** When the permission expires, in decimal seconds since 1970. Only Permit2 has an expiry. */
  expiration?: string;
  /** False for a call that also sends coins or runs the spender's code: it is shown as a contract call. */
  isAlone: boolean;
  /** The permission covers all savings at a lending protocol, or all units of a token, not collectibles. */
  isOfLender?: true;
};

const SELECTOR_LENGTH = 10;
const WORD_LENGTH = 64;

/** The permission that a call grants or revokes; undefined for any other call. */
export function readApproval({
  to,
  data,
  value,
}: {
  to?: Hex;
  data?: string;
  value?: string;
} = {}): Approval | undefined {
  const call = findApprovalCall(data);
  if (!to || !data || !call) return undefined;
  // Old contracts read missing bytes as zeros and any other number as true, so malformed data must not hide a
  // permission.
  const word = (index: number) =>
    data
      .slice(startOf(index), startOf(index + 1))
      .toLowerCase()
      .padEnd(WORD_LENGTH, '0');
  const address = (index: number): Hex => `0x${word(index).slice(-40)}`;
  const { amountIndex = 1, spenderIndex = amountIndex - 1 } = call;
  return {
    approveMethod: call.method,
    tokenAddress: call.method === ApproveMethod.PERMIT2_APPROVE ? address(0) : to,
    spender: address(spenderIndex),
    value: call.givesAll ? 1n : BigInt(`0x${word(amountIndex)}`),
    expiration: call.method === ApproveMethod.PERMIT2_APPROVE ? BigInt(`0x${word(3)}`).toString() : undefined,
    isAlone: !call.callsSpender && !BigInt(value ?? 0),
    isOfLender: call.isOfLender,
  };
}

/** The call that reads what is left of an allowance. The first word of its result is the amount. */
export function writeAllowanceQuery(
  owner: Hex,
  { approveMethod, spender, tokenAddress }: Pick<Approval, 'approveMethod' | 'spender' | 'tokenAddress'>,
): { to: Hex; data: Hex } {
  const isPermit2 = approveMethod === ApproveMethod.PERMIT2_APPROVE;
  const words = (isPermit2 ? [owner, tokenAddress, spender] : [owner, spender]).map((address) =>
    address.slice(2).toLowerCase().padStart(WORD_LENGTH, '0'),
  );
  // Both methods are named `allowance`; that of Permit2 also takes the token.
  return isPermit2
    ? { to: PERMIT2_ADDRESS, data: `0x927da105${words.join('')}` }
    : { to: tokenAddress, data: `0xdd62ed3e${words.join('')}` };
}

/**
 * The same approval with another amount, in smallest units. Throws for data without an amount, or when the amount is
 * too large for the call.
 */
export function withApprovalAmount(data: Hex, amount: bigint): Hex {
  const call = findApprovalCall(data);
  if (!call || call.method === ApproveMethod.SET_APPROVAL_FOR_ALL) throw new Error('The call approves no amount');
  const bits = call.method === ApproveMethod.PERMIT2_APPROVE ? 160 : 256;
  if (BigInt.asUintN(bits, amount) !== amount) throw new Error('The amount does not fit the approval');
  const { amountIndex = 1 } = call;
  const [start, end] = [startOf(amountIndex), startOf(amountIndex + 1)];
  const word = amount.toString(16).padStart(WORD_LENGTH, '0');
  return `${data.slice(0, start).padEnd(start, '0')}${word}${data.slice(end)}` as Hex;
}

export function findApprovalCall(data: string | undefined): ApprovalCall | undefined {
  return data?.startsWith('0x') ? APPROVAL_CALLS[data.slice(0, SELECTOR_LENGTH).toLowerCase()] : undefined;
}

const startOf = (wordIndex: number) => SELECTOR_LENGTH + wordIndex * WORD_LENGTH;
