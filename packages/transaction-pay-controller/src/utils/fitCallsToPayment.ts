import { type Hex, isSameHex, PERMIT2_ADDRESS } from '@nembra/primitives';
import {
  ApproveMethod,
  findApprovalCall,
  parseStandardTokenTransactionData,
  readApproval,
  unfoldCall,
  withApprovalAmount,
} from '@nembra/transaction-controller';

type Call = { to: Hex; data: Hex; value?: string };

export type PaymentTerms = {
  /** The account that signs the calls. */
  from: Hex;
  /** The payment's cost as the user saw it, in smallest units. */
  amount: bigint;
  token: Hex;
  /** Whether the token is the chain's own coin. */
  isNative: boolean;
  /** The part of the amount that can already be taken with signatures. */
  signedAway?: bigint;
  /** Whether the provider may call this contract, or have it approved to take tokens. */
  isAllowed(address: Hex): boolean;
};

/** The selectors of all calls that transfer tokens or collectibles. */
const TRANSFER_SELECTORS = ['0xa9059cbb', '0x23b872dd', '0x42842e0e', '0xb88d4fde', '0xf242432a', '0x2eb2c2d6'];
/** `withdraw(uint256)`: unwraps wrapped coins. */
const UNWRAP = /^0x2e1a7d4d([\da-f]{64})$/;
/**
 * `redeemDelegations(bytes[],bytes32[],bytes[])`: an upgraded account runs any calls that it sends to the delegation
 * manager itself.
 */
const REDEEM_SELECTOR = '0xcef6d209';

/** A provider's calls would do something else than pay. They are not signed. */
export class PaymentMismatchError extends Error {
  override readonly name = 'PaymentMismatchError';

  constructor(detail: string) {
    super(`The provider's calls do not fit the payment: ${detail}`);
  }
}

/**
 * Checks calls written by a provider, which the user does not confirm one by one. They may take no more than the
 * payment's cost and no other token, neither now nor later through an allowance, and may call only contracts that the
 * build allows: another one could hold the account's funds. Returns the calls with every allowance reduced to what is
 * left of the amount.
 */
export function fitCallsToPayment<Given extends Call>(given: readonly Given[], terms: PaymentTerms): Given[] {
  const { amount, from, isAllowed, isNative, signedAway = 0n, token } = terms;
  const expect = (isMet: boolean, detail: string) => {
    if (!isMet) throw new PaymentMismatchError(detail);
  };
  const carried = given.reduce((sum, { value = '0' }) => sum + BigInt(value), 0n);
  expect(carried <= (isNative ? amount : 0n), 'value');
  let left = amount - signedAway;
  const take = (units: bigint, detail: string) => {
    expect(units <= left, detail);
    left -= units;
  };
  take(0n, 'signatures');
  return given.map((one) => {
    // Hex case does not matter to a contract, so it must not matter to these checks.
    const call = { ...one, data: one.data.toLowerCase() as Hex };
    const selector = call.data.slice(0, 10);
    // An upgraded account runs the calls that it sends to itself.
    expect(!isSameHex(call.to, from) && selector !== REDEEM_SELECTOR, 'to');
    // Approvals and transfers inside a combined call cannot be reduced to the price.
    const isHidden = (part: Call) => readApproval(part) || TRANSFER_SELECTORS.includes(part.data.slice(0, 10));
    expect(!unfoldCall(call).some((part) => part !== call && isHidden(part)), 'folded call');
    const approval = readApproval(call);
    if (approval) {
      expect(approval.approveMethod !== ApproveMethod.SET_APPROVAL_FOR_ALL && approval.isAlone, 'approval');
      expect(!isNative && isSameHex(approval.tokenAddress, token), 'approved token');
      const keeper = approval.approveMethod === ApproveMethod.PERMIT2_APPROVE ? PERMIT2_ADDRESS : token;
      expect(isSameHex(call.to, keeper), 'approving contract');
      if (approval.approveMethod === ApproveMethod.DECREASE_ALLOWANCE || approval.value === 0n) return call;
      // Each spender could use its allowance in full.
      expect(left > 0n, 'approved amount');
      const isPermit2 = isSameHex(approval.spender, PERMIT2_ADDRESS);
      expect(isPermit2 || isAllowed(approval.spender), 'spender');
      const isTooMuch = approval.value > left;
      const fitted = isTooMuch ? { ...call, data: withApprovalAmount(call.data, left) } : call;
      if (!isPermit2) left -= isTooMuch ? left : approval.value;
      return fitted;
    }
    const tokenCall = parseStandardTokenTransactionData(call.data);
    if (tokenCall) {
      expect(tokenCall.name === 'transfer' && isSameHex(call.to, token), 'transferred token');
      take(tokenCall.args._value as bigint, 'transferred amount');
      return call;
    }
    // Old contracts accept truncated call data and read the missing part as zeros.
    expect(!TRANSFER_SELECTORS.includes(selector), 'token call');
    if (!isNative && isSameHex(call.to, token)) {
      const [, unwrapped] = UNWRAP.exec(call.data) ?? [];
      expect(unwrapped !== undefined, 'token call');
      take(BigInt(`0x${unwrapped}`), 'unwrapped amount');
      return call;
    }
    expect(isAllowed(call.to) || isPlainPayment(call), 'called contract');
    return call;
  });
}

/** Whether a call only sends coins. If there is a contract at the address, its code runs too. */
export const isPlainPayment = ({ data, value = '0' }: Pick<Call, 'data' | 'value'>): boolean =>
  data === '0x' && BigInt(value) > 0n;

/** Whether a call only gives an allowance. */
export const isApprovalCall = ({ data }: Pick<Call, 'data'>): boolean => findApprovalCall(data) !== undefined;
