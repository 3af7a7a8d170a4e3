import { areAddressesEqual, type Hex } from '@nembra/primitives';
import type { VornPublicConfig } from '../config/types';
import {
  fieldsOf,
  isVornAddress,
  requireVornAddress,
  requireVornBoolean,
  requireVornBusinessEpoch,
  requireVornChainId,
  requireVornDateTime,
  requireVornHash,
  requireVornObject,
  requireVornRawAmount,
  requireVornString,
  requireVornWholeNumber,
} from '../fields';
import { assertAddressMatches } from '../matches';
import { invalidVornField, VornApiError } from '../VornApiError';
import { VornDailyPoolError } from './VornDailyPoolError';

export type VornDailyPoolConfig = {
  contractAddress: Hex;
  version: number;
  chainId: number;
  newBusinessOnly: boolean;
  businessEpoch?: string;
};

/** The part of the wallet's balance in the contract that the programme lets it use. Dollar amounts have 18 decimals. */
export type VornDailyPoolAccount = {
  newBusinessOnly: true;
  businessEpoch: string;
  chainId: number;
  contractAddress: Hex;
  wallet: Hex;
  balanceUWad: bigint;
  withdrawableVORN: bigint;
  available: boolean;
  redemptionEnabled: boolean;
};

export const VornPoolRecordKind = { Credit: 'CREDIT', Redemption: 'REDEMPTION', Withdrawal: 'WITHDRAWAL' } as const;

export type VornDailyPoolRecord = {
  id: string;
  /** A `VornPoolRecordKind`, or an unknown kind of a newer back end. */
  kind: string;
  /** The amount in dollars; absent for a withdrawal to the wallet. */
  amountUWad?: string;
  /** The VORN that was redeemed or withdrawn. */
  vornRaw?: string;
  txHash?: Hex;
  occurredAt: string;
};

export type VornDailyPoolRecordsPage = {
  items: VornDailyPoolRecord[];
  nextCursor?: string | null;
  ledgerRefreshing: boolean;
};

export type VornDailyPoolScope = Pick<
  VornDailyPoolConfig,
  'version' | 'chainId' | 'contractAddress' | 'businessEpoch' | 'newBusinessOnly'
>;

const FIRST_SCOPED_VERSION = 4;
const FIRST_VERSION_WITH_WALLET_WITHDRAWAL = 5;
const LONGEST_REASON = 200;

/** Parses a new or a stored configuration. Its chain and address must match the public configuration. */
export function parseVornDailyPoolConfig(data: unknown, publicConfig: VornPublicConfig): VornDailyPoolConfig {
  const { required, optional } = fieldsOf(data, 'daily pool');
  const config: VornDailyPoolConfig = {
    contractAddress: required('contractAddress', requireVornAddress),
    version: required('version', requireVornWholeNumber),
    chainId: required('chainId', requireVornChainId),
    newBusinessOnly: required('newBusinessOnly', requireVornBoolean),
    businessEpoch: optional('businessEpoch', requireVornBusinessEpoch),
  };
  if (config.chainId !== publicConfig.chainId) throw new VornApiError('VORN daily pool chain is invalid');
  // Money is sent to this contract, so both responses must name the same address.
  if (publicConfig.dailyPoolAddress) {
    assertAddressMatches(config.contractAddress, publicConfig.dailyPoolAddress, 'daily pool contract');
  }
  return config;
}

/** A key that is equal for configurations of the same business. */
export function getVornDailyPoolScope({ chainId, contractAddress, businessEpoch = '' }: VornDailyPoolScope): string {
  return [chainId, contractAddress.toLowerCase(), businessEpoch].join(':');
}

/** Whether redeemed VORN stays in the pool until it is withdrawn in a separate step. */
export const supportsVornDailyPoolWalletWithdrawal = (version: number): boolean =>
  version >= FIRST_VERSION_WITH_WALLET_WITHDRAWAL;

export const isScopedVornDailyPool = (version: number): boolean => version >= FIRST_SCOPED_VERSION;

type BusinessScope = Pick<VornDailyPoolConfig, 'version' | 'chainId' | 'contractAddress' | 'newBusinessOnly'> & {
  businessEpoch: string;
};

/** Throws unless a response belongs to the expected business. */
export function assertVornV5BusinessScope(answer: Record<string, unknown>, expected: BusinessScope): void {
  const isExpected =
    answer.version === expected.version &&
    answer.chainId === expected.chainId &&
    areAddressesEqual(String(answer.contractAddress), expected.contractAddress) &&
    answer.businessEpoch === expected.businessEpoch &&
    answer.newBusinessOnly === expected.newBusinessOnly;
  if (!isExpected) throw new VornApiError('VORN business scope changed', 'BUSINESS_SCOPE_CHANGED');
}

export function parseVornDailyPoolAccount(
  answer: unknown,
  pool: VornDailyPoolConfig,
  wallet: string,
): VornDailyPoolAccount {
  const label = 'daily pool account';
  const data = requireVornObject(answer, label);
  if (pool.version === FIRST_VERSION_WITH_WALLET_WITHDRAWAL) {
    const { version, chainId, contractAddress, businessEpoch = '' } = pool;
    assertVornV5BusinessScope(data, { version, chainId, contractAddress, businessEpoch, newBusinessOnly: true });
  }
  const businessEpoch = requireVornBusinessEpoch(data.businessEpoch, `${label} businessEpoch`);
  // Whether VORN can be withdrawn is read from the contract, not from this response.
  const { available, redemptionEnabled, withdrawalEnabled, availabilityReason } = data;
  const isValid =
    pool.newBusinessOnly &&
    data.newBusinessOnly === true &&
    businessEpoch === pool.businessEpoch &&
    data.chainId === pool.chainId &&
    isSameAccount(data.contractAddress, pool.contractAddress) &&
    isSameAccount(data.wallet, wallet) &&
    isBoolean(available) &&
    isBoolean(redemptionEnabled) &&
    isBoolean(withdrawalEnabled) &&
    (available || !(redemptionEnabled || withdrawalEnabled)) &&
    isReason(availabilityReason);
  if (!isValid) throw new VornDailyPoolError('INVALID_RESPONSE');
  return {
    newBusinessOnly: true,
    businessEpoch,
    chainId: pool.chainId,
    contractAddress: pool.contractAddress,
    wallet: wallet as Hex,
    balanceUWad: BigInt(requireVornRawAmount(data.balanceUWad, `${label} balanceUWad`)),
    withdrawableVORN: BigInt(requireVornRawAmount(data.withdrawableVORNRaw, `${label} withdrawableVORNRaw`)),
    available,
    redemptionEnabled,
  };
}

/** Refuses the page of another business, which would mix two ledgers. */
export function parseVornDailyPoolRecordsPage(answer: unknown, scope: VornDailyPoolScope): VornDailyPoolRecordsPage {
  const label = 'daily pool records';
  const { items, nextCursor, ledgerRefreshing, businessEpoch } = requireVornObject(answer, label);
  if (!Array.isArray(items)) throw invalidVornField(`${label} items`);
  // A pool from before the business epochs has none.
  if ((businessEpoch ?? undefined) !== scope.businessEpoch) {
    throw new VornApiError('VORN business scope changed', 'BUSINESS_SCOPE_CHANGED');
  }
  return {
    items: items.map((item, index) => parseRecord(item, `daily pool record ${index}`)),
    nextCursor: typeof nextCursor === 'string' && nextCursor ? nextCursor : null,
    ledgerRefreshing: ledgerRefreshing === true,
  };
}

function parseRecord(item: unknown, label: string): VornDailyPoolRecord {
  const { required, optional } = fieldsOf(item, label);
  return {
    id: required('id', requireVornString),
    kind: required('kind', requireVornString),
    amountUWad: optional('amountUWad', requireVornRawAmount),
    vornRaw: optional('vornRaw', requireVornRawAmount),
    txHash: optional('txHash', requireVornHash),
    occurredAt: required('occurredAt', requireVornDateTime),
  };
}

const isBoolean = (value: unknown): value is boolean => typeof value === 'boolean';
const isSameAccount = (value: unknown, expected: string) => isVornAddress(value) && areAddressesEqual(value, expected);

function isReason(value: unknown): value is string {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: control characters could hide or move the text beside them.
  return typeof value === 'string' && value.length <= LONGEST_REASON && !/[\x00-\x1f\x7f]/.test(value);
}
