import { areAddressesEqual, type Hex, isSameHex } from '@nembra/primitives';
import { hashTypedData, keccak256, toHex } from 'viem';
import type { VornPublicConfig } from '../config/types';
import {
  fieldsOf,
  isAbsent,
  isDateTime,
  isHash,
  requireVornAddress,
  requireVornChainId,
  requireVornDateTime,
  requireVornDayNumber,
  requireVornHash,
  requireVornObject,
  requireVornPositiveAmount,
  requireVornRawAmount,
  requireVornSignedAmount,
  requireVornString,
} from '../fields';
import { VornApiError } from '../VornApiError';
import { PRIVATE_POINT_DECIMALS } from './privatePointsScope';

/** Amounts are in dollars with 18 decimals. */
export type VornPrivatePointsAccount = {
  epoch: string;
  wallet: string;
  balanceUWad: string;
  heldUWad: string;
  availableUWad: string;
  lifetimeIssuedUWad: string;
  capLimitUWad: string;
  lastSettledDay: number;
  status: 'PREPARED' | 'ACTIVE';
  claimsEnabled: boolean;
  /** The total of each kind of reward. */
  categories: VornPrivatePointsCategory[];
};
export type VornPrivatePointsCategory = { category: string; amountUWad: string };

export type VornPrivatePointsEntry = {
  id: string;
  epoch: string;
  wallet: string;
  entryType: string;
  amountUWad: string;
  eligibleDay: number;
  occurredAt: string;
};
export type VornPrivatePointsLedgerPage = { items: VornPrivatePointsEntry[]; nextCursor?: string; hasMore: boolean };

export type VornPrivateClaim = {
  id: string;
  requestId: string;
  epoch: string;
  wallet: Hex;
  chainId: number;
  amountUWad: string;
  vornToken: Hex;
  vornFromAddress: Hex;
  vornRecipient: Hex;
  pricing: { vornAmount: string; feeWei: string; feePolicy: { recipient: Hex; version: string } };
  nonce: string;
  expiresAt: string;
  digest: Hex;
  status: string;
  feeTxHash?: Hex;
  payoutTxHash?: Hex;
  createdAt: string;
};

type Scope = Pick<VornPublicConfig, 'accountingMode' | 'chainId' | 'pointsEpoch' | 'pointDecimals' | 'networkProfile'>;

/** Undefined for a programme without private points. */
export const getVornPrivatePointsScopeKey = ({ accountingMode, chainId, pointsEpoch }: Scope): string | undefined =>
  accountingMode === 'PRIVATE_POINTS' ? `${chainId}:${pointsEpoch}` : undefined;

export function parseVornPrivatePointsAccount(
  answer: unknown,
  config: Scope,
  wallet: string,
): VornPrivatePointsAccount {
  const label = 'private points account';
  const { account, claimsEnabled, categories } = requirePointsAnswer(answer, config);
  const { data, required } = fieldsOf(account, label);
  const identity = requireIdentity(data, config, wallet, label);
  if (data.status !== 'PREPARED' && data.status !== 'ACTIVE') {
    throw new VornApiError('Invalid private points account status');
  }
  const amounts = {
    balanceUWad: required('balanceUWad', requireVornRawAmount),
    heldUWad: required('heldUWad', requireVornRawAmount),
    availableUWad: required('availableUWad', requireVornRawAmount),
    lifetimeIssuedUWad: required('lifetimeIssuedUWad', requireVornRawAmount),
    capLimitUWad: required('capLimitUWad', requireVornRawAmount),
  };
  const isReconciled =
    BigInt(amounts.heldUWad) + BigInt(amounts.availableUWad) === BigInt(amounts.balanceUWad) &&
    BigInt(amounts.lifetimeIssuedUWad) <= BigInt(amounts.capLimitUWad);
  if (!isReconciled) throw new VornApiError('Private points balance reconciliation failed');
  return {
    ...identity,
    ...amounts,
    lastSettledDay: required('lastSettledDay', requireVornDayNumber),
    status: data.status,
    claimsEnabled: claimsEnabled === true,
    categories: Array.isArray(categories) ? categories.map(parseCategory) : [],
  };
}

function parseCategory(item: unknown, index: number): VornPrivatePointsCategory {
  const { required } = fieldsOf(item, `private points category ${index}`);
  return {
    category: required('category', requireVornString),
    amountUWad: required('amountUWad', requireVornSignedAmount),
  };
}

export function parseVornPrivatePointsLedger(
  answer: unknown,
  config: Scope,
  wallet: string,
): VornPrivatePointsLedgerPage {
  const data = requirePointsAnswer(answer, config);
  const { items, hasMore } = data;
  requireIdentity({ epoch: data.pointsEpoch, wallet: data.wallet }, config, wallet, 'private points ledger');
  if (!Array.isArray(items) || typeof hasMore !== 'boolean') throw new VornApiError('Invalid private points ledger');
  const nextCursor = data.nextCursor ?? undefined;
  const hasCursor = typeof nextCursor === 'string' && nextCursor !== '';
  if (!(hasCursor || nextCursor === undefined) || (hasMore && !hasCursor)) {
    throw new VornApiError('Invalid private points ledger cursor');
  }
  return {
    items: items.map((item) => parseEntry(item, config, wallet)),
    hasMore,
    ...(hasCursor && { nextCursor }),
  };
}

function parseEntry(item: unknown, config: Scope, wallet: string): VornPrivatePointsEntry {
  const label = 'private points entry';
  const { data, required } = fieldsOf(item, label);
  const identity = requireIdentity(data, config, wallet, label);
  const { id, entryType, occurredAt } = data;
  if (!isFilled(id) || !isFilled(entryType) || !isDateTime(occurredAt)) {
    throw new VornApiError('Invalid private points ledger entry');
  }
  const amountUWad = required('amountUWad', requireVornSignedAmount);
  return {
    id,
    ...identity,
    entryType,
    amountUWad,
    eligibleDay: required('eligibleDay', requireVornDayNumber),
    occurredAt,
  };
}

function requirePointsAnswer(answer: unknown, config: Scope): Record<string, unknown> {
  const data = requireVornObject(answer, 'private points');
  const isSame =
    data.accountingMode === 'PRIVATE_POINTS' &&
    data.pointsEpoch === config.pointsEpoch &&
    data.pointDecimals === PRIVATE_POINT_DECIMALS &&
    data.chainId === config.chainId;
  if (!isSame) throw new VornApiError('Private points scope changed', 'BUSINESS_SCOPE_CHANGED');
  return data;
}

function requireIdentity(data: Record<string, unknown>, { pointsEpoch }: Scope, wallet: string, label: string) {
  const { epoch } = data;
  const owner = requireVornAddress(data.wallet, `${label} wallet`);
  if (epoch !== pointsEpoch || !isFilled(epoch)) throw new VornApiError(`VORN ${label} epoch does not match`);
  if (!areAddressesEqual(owner, wallet)) throw new VornApiError(`VORN ${label} wallet does not match`);
  return { epoch, wallet: owner };
}

/** Parses the requested claim. In quote mode the recipient must be the wallet itself. */
export function parsePrivateClaim(
  answer: unknown,
  config: VornPublicConfig,
  { wallet }: { wallet: string },
  isQuote = false,
): VornPrivateClaim {
  const label = 'private claim';
  const { data, required, optional } = fieldsOf(answer, label);
  const chainId = requireVornChainId(data.chainId, label);
  const { epoch, wallet: owner } = requireIdentity(data, config, wallet, label);
  const pricing = fieldsOf(data.pricing, `${label} pricing`);
  const feePolicy = fieldsOf(pricing.data.feePolicy, `${label} fee policy`);
  const claim: VornPrivateClaim = {
    id: required('id', requireVornString),
    requestId: required('requestId', requireVornString),
    epoch,
    wallet: owner,
    chainId,
    amountUWad: required('amountUWad', requireVornPositiveAmount),
    vornToken: required('vornToken', requireVornAddress),
    vornFromAddress: required('vornFromAddress', requireVornAddress),
    vornRecipient: required('vornRecipient', requireVornAddress),
    pricing: {
      vornAmount: pricing.required('vornAmount', requireVornPositiveAmount),
      feeWei: pricing.required('feeWei', requireVornRawAmount),
      feePolicy: {
        recipient: feePolicy.required('recipient', requireVornAddress),
        version: feePolicy.required('version', requireVornRawAmount),
      },
    },
    nonce: required('nonce', requireVornString),
    expiresAt: required('expiresAt', requireVornDateTime),
    digest: required('digest', requireVornHash),
    status: required('status', requireVornString),
    createdAt: required('createdAt', requireVornDateTime),
    ...withHash('feeTxHash', optional('feeTxHash', requireVornHash)),
    ...withHash('payoutTxHash', optional('payoutTxHash', requireVornHash)),
  };
  const isOurs = chainId === config.chainId && areAddressesEqual(claim.vornToken, config.vornToken);
  if (!isOurs || (isQuote && !areAddressesEqual(claim.vornRecipient, wallet))) {
    throw new VornApiError('VORN private claim does not match');
  }
  return claim;
}

const withHash = (name: string, hash: Hex | undefined) => (isAbsent(hash) ? {} : { [name]: hash });

const PRIVATE_CLAIM_TYPES = {
  PrivatePointClaim: [
    { name: 'epoch', type: 'string' },
    { name: 'quoteId', type: 'string' },
    { name: 'requestId', type: 'string' },
    { name: 'wallet', type: 'address' },
    { name: 'pointsUWad', type: 'uint256' },
    { name: 'vornToken', type: 'address' },
    { name: 'vornFrom', type: 'address' },
    { name: 'vornAmount', type: 'uint256' },
    { name: 'vornRecipient', type: 'address' },
    { name: 'feeRecipient', type: 'address' },
    { name: 'feeWei', type: 'uint256' },
    { name: 'feePolicyVersion', type: 'uint256' },
    { name: 'nonce', type: 'string' },
    { name: 'deadline', type: 'uint256' },
  ],
};

/** Depends only on the programme and its epoch, so that no response can change what a signature is valid for. */
export const getVornPrivateClaimSalt = ({ networkProfile, pointsEpoch }: Scope): Hex =>
  keccak256(toHex(`VORN private points:${networkProfile}:${pointsEpoch}`));

/** The typed data that the wallet signs: the terms of the claim as they were shown. */
export function buildVornPrivateClaimTypedData(claim: Omit<VornPrivateClaim, 'digest'>, salt: Hex) {
  const { pricing, expiresAt } = claim;
  return {
    types: PRIVATE_CLAIM_TYPES,
    primaryType: 'PrivatePointClaim' as const,
    domain: { name: 'VORN Private Points', version: '1', chainId: claim.chainId, salt },
    message: {
      epoch: claim.epoch,
      quoteId: claim.id,
      requestId: claim.requestId,
      wallet: claim.wallet,
      pointsUWad: claim.amountUWad,
      vornToken: claim.vornToken,
      vornFrom: claim.vornFromAddress,
      vornAmount: pricing.vornAmount,
      vornRecipient: claim.vornRecipient,
      feeRecipient: pricing.feePolicy.recipient,
      feeWei: pricing.feeWei,
      feePolicyVersion: pricing.feePolicy.version,
      nonce: claim.nonce,
      deadline: String(Math.floor(Date.parse(expiresAt) / 1000)),
    },
  };
}

export const hashVornPrivateClaim = (claim: Omit<VornPrivateClaim, 'digest'>, salt: Hex): Hex =>
  hashTypedData(buildVornPrivateClaimTypedData(claim, salt) as never);

/** Throws unless the back end's digest matches the shown terms exactly. */
export function verifyPrivateClaimDigest(claim: VornPrivateClaim, salt: string): void {
  if (!isHash(salt)) throw new VornApiError('Invalid VORN private claim salt');
  if (!isSameHex(hashVornPrivateClaim(claim, salt), claim.digest)) {
    throw new VornApiError('Private claim terms changed after signing', 'PRIVATE_CLAIM_CHANGED');
  }
}

const isFilled = (value: unknown): value is string => typeof value === 'string' && value.trim() !== '';
