import type { Hex } from '@nembra/primitives';
import type { VornPublicConfig } from '../config/types';
import {
  fieldsOf,
  isAbsent,
  readOptional,
  requireVornAddress,
  requireVornBoolean,
  requireVornChainId,
  requireVornDateTime,
  requireVornHash,
  requireVornLabel,
  requireVornObject,
  requireVornRawAmount,
  requireVornString,
  requireVornText,
  requireVornWholeNumber,
  type VornFieldReader,
} from '../fields';
import { assertAddressMatches } from '../matches';
import { invalidVornField, VornApiError } from '../VornApiError';
import { parseSnapshot, type VornSnapshot } from './snapshot';

const REWARD_MODEL = 'LINEAR_SHARED_EMISSION';
const AUTOMATION_MODE = 'OPT_IN_KEEPER';
const SERVICE_STATUSES = ['RUNNING', 'STOPPED', 'DISABLED', 'UNKNOWN'] as const;
const MOST_DECIMALS = 255;

export type VornStakingAsset = { assetId: string; address: Hex; symbol: string; decimals: number };

export type VornStakingPool = {
  poolId: string;
  name: string;
  chainId: number;
  contractAddress: Hex;
  stakingAsset: VornStakingAsset;
  rewardAsset: VornStakingAsset;
  rewardModel: string;
  autoCompounding: boolean;
  automationMode: string;
  /** The status of the service that adds rewards to the stakes. */
  autoCompoundServiceStatus: (typeof SERVICE_STATUSES)[number];
  status: string;
  riskDisclosure: string;
};

export type VornStakingRecordStatus = 'ACTIVE' | 'EXITED';

/** One event of the staking history, from the first stake to the last withdrawal. */
export type VornStakingRecord = {
  recordId: string;
  poolId: string;
  status: VornStakingRecordStatus;
  openedAt: string;
  closedAt: string | null;
  totalDepositedRaw: string;
  totalWithdrawnRaw: string;
  rewardClaimedRaw: string;
  currentStakedRaw: string;
  pendingRewardRaw: string;
  openingTxHash: Hex;
  closingTxHash: Hex | null;
};

export type VornStakingRecordsPage = { items: VornStakingRecord[]; nextCursor: string | null; hasMore: boolean };

export type VornStakingSummary = {
  snapshot: VornSnapshot;
  /** An estimate from the latest blocks, which is not guaranteed. */
  annualizedRate: { kind: 'INDICATIVE_APR'; basisPoints: string; asOfBlock: number; isGuaranteed: false } | null;
  claimableRaw: string;
};

/** Throws for the whole list when one pool belongs to another programme. */
export function parseVornStakingPools(answer: unknown, config: VornPublicConfig): { items: VornStakingPool[] } {
  const { items } = requireVornObject(answer, 'staking pools');
  if (!Array.isArray(items)) throw invalidVornField('staking pools items');
  return { items: items.map((item, index) => parsePool(item, config, `staking pool ${index}`)) };
}

function parsePool(item: unknown, config: VornPublicConfig, label: string): VornStakingPool {
  const { data, required } = fieldsOf(item, label);
  const chainId = requireVornChainId(data.chainId, label);
  const contractAddress = required('contractAddress', requireVornAddress);
  if (chainId !== config.chainId) throw new VornApiError(`VORN ${label} chain does not match public config`);
  assertAddressMatches(contractAddress, config.stakingAddress ?? '', `${label} contractAddress`);
  if (data.rewardModel !== REWARD_MODEL || data.automationMode !== AUTOMATION_MODE) {
    throw new VornApiError(`Unsupported VORN ${label} configuration`);
  }
  const autoCompoundServiceStatus = SERVICE_STATUSES.find(
    (status) => status === (data.autoCompoundServiceStatus ?? 'UNKNOWN'),
  );
  if (!autoCompoundServiceStatus) throw invalidVornField(`${label} auto-compound service status`);
  return {
    poolId: required('poolId', requireVornString),
    name: required('name', requireVornLabel),
    chainId,
    contractAddress,
    stakingAsset: required('stakingAsset', assetOf(config)),
    rewardAsset: required('rewardAsset', assetOf(config)),
    rewardModel: REWARD_MODEL,
    autoCompounding: required('autoCompounding', requireVornBoolean),
    automationMode: AUTOMATION_MODE,
    autoCompoundServiceStatus,
    status: required('status', requireVornString),
    riskDisclosure: required('riskDisclosure', requireVornText),
  };
}

function assetOf({ vornToken, vornDecimals }: VornPublicConfig): VornFieldReader<VornStakingAsset> {
  return (value, label) => {
    const { required } = fieldsOf(value, label);
    const address = required('address', requireVornAddress);
    const decimals = required('decimals', requireVornWholeNumber);
    if (decimals > MOST_DECIMALS) throw invalidVornField(`${label} decimals`);
    assertAddressMatches(address, vornToken, `${label} address`);
    if (decimals !== vornDecimals) throw new VornApiError(`VORN ${label} decimals do not match public config`);
    const assetId = required('assetId', requireVornString);
    const symbol = required('symbol', requireVornString);
    if (assetId !== 'VORN' || symbol.toUpperCase() !== 'VORN') throw invalidVornField(`${label} identity`);
    return { assetId, address, symbol, decimals };
  };
}

export function parseVornStakingRecordsPage(answer: unknown): VornStakingRecordsPage {
  const { items, hasMore, nextCursor } = requireVornObject(answer, 'staking records');
  if (!Array.isArray(items) || typeof hasMore !== 'boolean') throw invalidVornField('staking records page');
  const cursor = nextCursor === null ? null : requireVornString(nextCursor, 'staking records nextCursor');
  if (hasMore !== Boolean(cursor)) throw new VornApiError('Inconsistent VORN staking records cursor');
  return {
    items: items.map((item, index) => parseRecord(item, `staking record ${index}`)),
    nextCursor: cursor,
    hasMore,
  };
}

function parseRecord(item: unknown, label: string): VornStakingRecord {
  const { data, required } = fieldsOf(item, label);
  const { status } = data;
  if (status !== 'ACTIVE' && status !== 'EXITED') throw invalidVornField(`${label} status`);
  const poolId = required('poolId', requireVornString);
  const closedAt = readOptional(requireVornDateTime, data.closedAt, `${label} closedAt`) ?? null;
  const closingTxHash = readOptional(requireVornHash, data.closingTxHash, `${label} closingTxHash`) ?? null;
  const isExited = status === 'EXITED';
  if (isAbsent(closedAt) === isExited || isAbsent(closingTxHash) === isExited) {
    throw invalidVornField(`${label} lifecycle`);
  }
  return {
    recordId: required('recordId', requireVornString),
    poolId,
    status,
    openedAt: required('openedAt', requireVornDateTime),
    closedAt,
    totalDepositedRaw: required('totalDepositedRaw', requireVornRawAmount),
    totalWithdrawnRaw: required('totalWithdrawnRaw', requireVornRawAmount),
    rewardClaimedRaw: required('rewardClaimedRaw', requireVornRawAmount),
    currentStakedRaw: required('currentStakedRaw', requireVornRawAmount),
    pendingRewardRaw: required('pendingRewardRaw', requireVornRawAmount),
    openingTxHash: required('openingTxHash', requireVornHash),
    closingTxHash,
  };
}

export function parseVornStakingSummary(answer: unknown, config: VornPublicConfig): VornStakingSummary {
  const { required, data } = fieldsOf(answer, 'staking summary');
  return {
    snapshot: parseSnapshot(data.snapshot, 'staking snapshot', config),
    annualizedRate: parseAnnualizedRate(data.annualizedRate),
    claimableRaw: required('claimableRaw', requireVornRawAmount),
  };
}

function parseAnnualizedRate(value: unknown): VornStakingSummary['annualizedRate'] {
  if (value === null) return null;
  const label = 'staking annualizedRate';
  const { data, required } = fieldsOf(value, label);
  if (data.kind !== 'INDICATIVE_APR' || data.isGuaranteed !== false) throw invalidVornField(label);
  return {
    kind: data.kind,
    basisPoints: required('basisPoints', requireVornRawAmount),
    asOfBlock: required('asOfBlock', requireVornWholeNumber),
    isGuaranteed: false,
  };
}
