import { type Hex, isSameHex } from '@nembra/primitives';
import {
  ApproveMethod,
  findApprovalCall,
  parseStandardTokenTransactionData,
  readApproval,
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
};

/** A provider's calls would do something else than pay. They are not signed. */
export class PaymentMismatchError extends Error {
  override readonly name = 'PaymentMismatchError';

  constructor(detail: string) {
    super(`The provider's calls do not fit the payment: ${detail}`);
  }
}

/**
 * A provider writes these calls and nobody confirms them one by one. No more coins and tokens may leave than the payment
 * costs, and of no other token. Gives the calls with every allowance cut to what is paid.
 */
export function fitCallsToPayment<Given extends Call>(calls: readonly Given[], terms: PaymentTerms): Given[] {
  const { amount, from, isNative, token } = terms;
  const expect = (isMet: boolean, detail: string) => {
    if (!isMet) throw new PaymentMismatchError(detail);
  };
  const carried = calls.reduce((sum, { value = '0' }) => sum + BigInt(value), 0n);
  expect(carried <= (isNative ? amount : 0n), 'value');
  let transferred = 0n;
  return calls.map((call) => {
    // An upgraded account runs what it is told by itself.
    expect(!isSameHex(call.to, from), 'to');
    const approval = readApproval(call);
    if (approval) {
      expect(approval.approveMethod !== ApproveMethod.SET_APPROVAL_FOR_ALL && approval.isAlone, 'approval');
      expect(!isNative && isSameHex(approval.tokenAddress, token), 'approved token');
      return approval.value > amount ? { ...call, data: withApprovalAmount(call.data, amount) } : call;
    }
    const tokenCall = parseStandardTokenTransactionData(call.data);
    if (tokenCall) {
      expect(tokenCall.name === 'transfer' && isSameHex(call.to, token), 'transferred token');
      transferred += tokenCall.args._value as bigint;
      expect(transferred <= amount, 'transferred amount');
    }
    return call;
  });
}

/** Whether a call does nothing but give an allowance. */
export const isApprovalCall = ({ data }: Pick<Call, 'data'>): boolean => findApprovalCall(data) !== undefined;
