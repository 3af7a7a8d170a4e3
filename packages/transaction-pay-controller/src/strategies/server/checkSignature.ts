import { correctedNow } from '@nembra/controller-host';
import { type Hex, isHex, isObject, isSameHex, PERMIT2_ADDRESS, readAmount } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import type { TransactionPayQuoteRequest } from '../../types';
import { PaymentMismatchError } from '../../utils/fitCallsToPayment';
import type { ServerSignatureStep } from './serverApi';

export type SignatureTerms = {
  request: Pick<TransactionPayQuoteRequest, 'from' | 'isHyperliquidSource' | 'sourceChainId' | 'sourceTokenAddress'>;
  /** What the payment costs, in smallest units and in whole tokens. */
  raw: string;
  human: string;
  /** Whether the provider may have a contract allowed to take tokens. */
  isAllowed(address: Hex): boolean;
};

/** A payment that was refused must not be taken long afterwards. An hour is usual, and clocks differ. */
export const LONGEST_PERMIT_MS = 65 * 60_000;

/** Signed for a token: whoever has it can move so much of that, until the time in the field that is named here. */
const TOKEN_TYPES = new Map([
  ['Permit', 'deadline'],
  ['ReceiveWithAuthorization', 'validBefore'],
  ['TransferWithAuthorization', 'validBefore'],
]);
/** Signed for Permit2, with the field that names tokens and amounts. */
const PERMIT2_TYPES: Readonly<Record<string, 'details' | 'permitted'>> = {
  PermitSingle: 'details',
  PermitBatch: 'details',
  PermitTransferFrom: 'permitted',
  PermitBatchTransferFrom: 'permitted',
  PermitWitnessTransferFrom: 'permitted',
  PermitBatchWitnessTransferFrom: 'permitted',
};
/** Of the exchange. The first sends dollars, and the second only names a payment. */
const SEND_ASSET = 'HyperliquidTransaction:SendAsset';
export const NONCE_MAPPING = 'NonceMapping';

/** How long what was signed can be used at most, in milliseconds from now. */
export function getPermitLife({ primaryType, value }: ServerSignatureStep['sign']): number {
  const expirations = [value.details].flat().map((one) => (isObject(one) ? one.expiration : undefined));
  const fields = [value[TOKEN_TYPES.get(primaryType) ?? 'deadline'], value.sigDeadline];
  const times = [...fields, ...expirations].filter((time) => time !== undefined);
  const lives = times.map((time) => Number(time) * 1000 - correctedNow());
  const isTold = lives.length > 0 && lives.every(Number.isFinite);
  return isTold ? Math.min(LONGEST_PERMIT_MS, Math.max(0, ...lives)) : LONGEST_PERMIT_MS;
}

/**
 * Nobody sees what a step has signed. So only what is known is signed, and only for what the payment costs. Gives how much
 * can be taken with it, in smallest units of the payment token.
 */
export function checkSignature(
  { domain, primaryType, types, value }: ServerSignatureStep['sign'],
  { human, isAllowed, raw, request }: SignatureTerms,
): bigint {
  const { isHyperliquidSource, sourceChainId, sourceTokenAddress } = request;
  const expect = (isMet: boolean, detail: string) => {
    if (!isMet) throw new PaymentMismatchError(detail);
  };
  const isToken = (address: unknown) => typeof address === 'string' && isSameHex(address as Hex, sourceTokenAddress);
  const read = (units: unknown): bigint => {
    const given = readAmount(typeof units === 'number' ? String(units) : units);
    if (given === undefined || given > BigInt(raw)) throw new PaymentMismatchError('signed amount');
    return given;
  };
  const expectSoon = (time: unknown) => {
    const seconds = readAmount(typeof time === 'number' ? String(time) : time);
    const isSoon = seconds !== undefined && Number(seconds) * 1000 <= correctedNow() + LONGEST_PERMIT_MS;
    expect(isSoon, 'signed deadline');
  };
  if (isHyperliquidSource) {
    if (primaryType === NONCE_MAPPING) return 0n;
    expect(primaryType === SEND_ASSET && String(value.token).startsWith('USDC:'), 'signed message');
    expect(new BigNumber(String(value.amount)).lte(human), 'signed amount');
    return BigInt(raw);
  }
  // Only a transfer names its receiver in the place of a spender, and can pay an address that is made for the payment.
  const isSpenderKnown = isHex(value.spender) && isAllowed(value.spender);
  expect(primaryType.endsWith('WithAuthorization') || isSpenderKnown, 'spender');
  const { chainId = sourceChainId, verifyingContract } = domain;
  expect(Number(chainId) === Number(sourceChainId), 'signed chain');
  const deadline = TOKEN_TYPES.get(primaryType);
  if (deadline) {
    // There is a permit without an amount, for all that the account has.
    const isLimited = types[primaryType]?.some(({ name }) => name === 'value') ?? false;
    expect(isToken(verifyingContract) && isLimited, 'signed permit');
    expectSoon(value[deadline]);
    return read(value.value);
  }
  const field = PERMIT2_TYPES[primaryType];
  expect(field !== undefined && isSameHex(verifyingContract as Hex, PERMIT2_ADDRESS), 'signed message');
  expectSoon(value[field === 'details' ? 'sigDeadline' : 'deadline']);
  const permitted = value[field ?? ''];
  return (Array.isArray(permitted) ? permitted : [permitted]).reduce((sum: bigint, entry) => {
    if (!isObject(entry) || !isToken(entry.token)) throw new PaymentMismatchError('signed permit');
    // This kind gives an allowance, with a time of its own.
    if (field === 'details') expectSoon(entry.expiration);
    return sum + read(entry.amount);
  }, 0n);
}
