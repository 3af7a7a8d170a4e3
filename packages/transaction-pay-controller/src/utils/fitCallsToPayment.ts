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
  /** Whoever signs the calls. */
  from: Hex;
  /** What the payment costs, in smallest units, as it was shown. */
  amount: bigint;
  token: Hex;
  /** The token is the chain's own coin. */
  isNative: boolean;
  /** So much of the amount can be taken by signatures already. */
  signedAway?: bigint;
  /** Whether the provider may have a contract called, or allowed to take tokens. */
  isAllowed(address: Hex): boolean;
};

/** Of every call that sends tokens or collectibles. */
const TRANSFER_SELECTORS = ['0xa9059cbb', '0x23b872dd', '0x42842e0e', '0xb88d4fde', '0xf242432a', '0x2eb2c2d6'];
/** `withdraw(uint256)`: turns wrapped coins into coins. */
const UNWRAP = /^0x2e1a7d4d([\da-f]{64})$/;
/** `redeemDelegations(bytes[],bytes32[],bytes[])`: an upgraded account runs whatever it tells the manager itself. */
const REDEEM_SELECTOR = '0xcef6d209';

/** A provider's calls would do something else than pay. They are not signed. */
export class PaymentMismatchError extends Error {
  override readonly name = 'PaymentMismatchError';

  constructor(detail: string) {
    super(`The provider's calls do not fit the payment: ${detail}`);
  }
}

/**
 * A provider writes these calls and nobody confirms them one by one. No more coins and tokens may leave than the payment
 * costs, and of no other token: now, or later by an allowance. And no contract is told anything that the build does not
 * name, as it could hold what the account has there. Gives the calls with every allowance cut to what is left.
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
    // The contracts do not care how a selector is written.
    const call = { ...one, data: one.data.toLowerCase() as Hex };
    const selector = call.data.slice(0, 10);
    // An upgraded account runs what it is told by itself.
    expect(!isSameHex(call.to, from) && selector !== REDEEM_SELECTOR, 'to');
    // What a contract is told in one go with other things cannot be cut to the price.
    const isHidden = (part: Call) => readApproval(part) || TRANSFER_SELECTORS.includes(part.data.slice(0, 10));
    expect(!unfoldCall(call).some((part) => part !== call && isHidden(part)), 'folded call');
    const approval = readApproval(call);
    if (approval) {
      expect(approval.approveMethod !== ApproveMethod.SET_APPROVAL_FOR_ALL && approval.isAlone, 'approval');
      expect(!isNative && isSameHex(approval.tokenAddress, token), 'approved token');
      if (approval.approveMethod === ApproveMethod.DECREASE_ALLOWANCE || approval.value === 0n) return call;
      // Each spender could take its allowance.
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
    // Old contracts read what is missing as zeros.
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

/** Whether a call only pays coins. It does, unless there is a contract at the address. */
export const isPlainPayment = ({ data, value = '0' }: Pick<Call, 'data' | 'value'>): boolean =>
  data === '0x' && BigInt(value) > 0n;

/** Whether a call does nothing but give an allowance. */
export const isApprovalCall = ({ data }: Pick<Call, 'data'>): boolean => findApprovalCall(data) !== undefined;
