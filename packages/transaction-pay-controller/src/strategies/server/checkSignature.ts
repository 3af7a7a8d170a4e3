import { correctedNow } from '@nembra/controller-host';
import { type Hex, isHex, isObject, isSameHex, PERMIT2_ADDRESS, readAmount } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import type { TransactionPayQuoteRequest } from '../../types';
import { PaymentMismatchError } from '../../utils/fitCallsToPayment';
import type { ServerSignatureStep } from './serverApi';

export type SignatureTerms = {
  request: Pick<TransactionPayQuoteRequest, 'from' | 'isHyperliquidSource' | 'sourceChainId' | 'sourceTokenAddress'>;
  /** The payment's cost, in smallest units and in whole tokens. */
  raw: string;
  human: string;
  /** Whether the provider may call this contract, or have it approved to take tokens. */
  isAllowed(address: Hex): boolean;
};

/**
 * A refused payment must not be collected long afterwards. Permits usually last an hour; the rest allows for differing
 * clocks.
 */
export const LONGEST_PERMIT_MS = 65 * 60_000;

/**
 * Messages signed for a token, with the field that holds their deadline. Their holder can move the signed amount until
 * then.
 */
const TOKEN_TYPES = new Map([
  ['Permit', 'deadline'],
  ['ReceiveWithAuthorization', 'validBefore'],
  ['TransferWithAuthorization', 'validBefore'],
]);
/** Messages signed for Permit2, with the field that holds the tokens and amounts. */
const PERMIT2_TYPES: Readonly<Record<string, 'details' | 'permitted'>> = {
  PermitSingle: 'details',
  PermitBatch: 'details',
  PermitTransferFrom: 'permitted',
  PermitBatchTransferFrom: 'permitted',
  PermitWitnessTransferFrom: 'permitted',
  PermitBatchWitnessTransferFrom: 'permitted',
};
/** Messages of the exchange. The first sends dollars, the second only identifies a payment. */
const SEND_ASSET = 'HyperliquidTransaction:SendAsset';
export const NONCE_MAPPING = 'NonceMapping';

/** The longest time that a signature stays usable, in milliseconds from now. */
export function getPermitLife({ primaryType, value }: ServerSignatureStep['sign']): number {
  const expirations = [value.details].flat().map((one) => (isObject(one) ? one.expiration : undefined));
  const fields = [value[TOKEN_TYPES.get(primaryType) ?? 'deadline'], value.sigDeadline];
  const times = [...fields, ...expirations].filter((time) => time !== undefined);
  const lives = times.map((time) => Number(time) * 1000 - correctedNow());
  const isTold = lives.length > 0 && lives.every(Number.isFinite);
  return isTold ? Math.min(LONGEST_PERMIT_MS, Math.max(0, ...lives)) : LONGEST_PERMIT_MS;
}

/**
 * The user does not see the message that a step signs, so only known messages are signed, and only up to the payment's
 * cost. Returns how much can be taken with it, in smallest units of the payment token.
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
  // Only a transfer authorization may name an unknown address: it has a receiver instead of a spender, which can be a
  // deposit address made for this payment.
  const isSpenderKnown = isHex(value.spender) && isAllowed(value.spender);
  expect(primaryType.endsWith('WithAuthorization') || isSpenderKnown, 'spender');
  const { chainId = sourceChainId, verifyingContract } = domain;
  expect(Number(chainId) === Number(sourceChainId), 'signed chain');
  const deadline = TOKEN_TYPES.get(primaryType);
  if (deadline) {
    // Some permits have no amount: they allow the whole balance.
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
    // This message gives an allowance, which has its own expiration.
    if (field === 'details') expectSoon(entry.expiration);
    return sum + read(entry.amount);
  }, 0n);
}
