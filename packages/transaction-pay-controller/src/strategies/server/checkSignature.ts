import { type Hex, isObject, isSameHex, readAmount } from '@nembra/primitives';
import { PaymentMismatchError } from '../../utils/fitCallsToPayment';
import type { ServerSignatureStep } from './serverApi';

export type SignatureTerms = {
  from: Hex;
  /** What the payment costs, in smallest units. */
  amount: bigint;
  token: Hex;
};

/**
 * Nobody sees what a step has signed. A permission to take tokens may cover what the payment costs and nothing else, and
 * the account itself is never handed over.
 */
export function checkSignature(
  { domain, primaryType, types, value }: ServerSignatureStep['sign'],
  { amount, from, token }: SignatureTerms,
): void {
  const expect = (isMet: boolean, detail: string) => {
    if (!isMet) throw new PaymentMismatchError(detail);
  };
  const isWithin = (value: unknown) => {
    const given = readAmount(typeof value === 'number' ? String(value) : value);
    return given !== undefined && given <= amount;
  };
  const isToken = (address: unknown) => typeof address === 'string' && isSameHex(address as Hex, token);
  expect(!isSameHex(domain.verifyingContract as Hex | undefined, from), 'signed domain');
  expect(!/delegation/i.test([primaryType, ...Object.keys(types)].join()), 'signed delegation');
  if (primaryType === 'Permit') {
    expect(isToken(domain.verifyingContract) && isWithin(value.value), 'signed permit');
    return;
  }
  if (!/^Permit/.test(primaryType)) return;
  const permitted = value.permitted ?? value.details;
  for (const entry of Array.isArray(permitted) ? permitted : [permitted]) {
    expect(isObject(entry) && isToken(entry.token) && isWithin(entry.amount), 'signed permit');
  }
}
