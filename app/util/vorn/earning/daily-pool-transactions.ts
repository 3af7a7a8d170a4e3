import type { Provider } from '@nembra/network-controller';
import { areAddressesEqual, type Hex, toHex } from '@nembra/primitives';
import {
  getVornDailyPoolScope,
  isScopedVornDailyPool,
  parseVornDailyPoolConfig,
  supportsVornDailyPoolWalletWithdrawal,
  VORN_DAILY_POOL_ABI,
  type VornDailyPoolAccount,
  type VornDailyPoolConfig,
  VornDailyPoolError,
  type VornPublicConfig,
} from '@nembra/vorn-protocol';
import { decodeFunctionResult, encodeFunctionData, zeroAddress } from 'viem';
import { requireAddress } from '../transactions/buildTransactions';
import { callContract, requireQuantity } from '../transactions/readChain';

/** A wallet's balances in the pool's contract, and the fee for one amount. Dollar amounts have 18 decimals. */
export type VornDailyPoolSnapshot = {
  wallet: Hex;
  contractAddress: Hex;
  version?: number;
  scope?: string;
  fetchedAt: number;
  migrationOpen: boolean;
  feeMode: number;
  feeVersion: bigint;
  quotedFeeWei?: bigint;
  quotedAmountUWad: bigint;
  feeRecipient: Hex;
  balanceUWad: bigint;
  sourceAvailableUWad: bigint;
  nativeBalanceWei: bigint;
  priceUWad: bigint;
  reserveVORN: bigint;
  withdrawableVORN?: bigint;
  needsAdvance: boolean;
};

export type VornDailyPoolTransaction = { from: Hex; to: Hex; chainId: Hex; data: Hex; value?: Hex };

export const VORN_DAILY_POOL_QUOTE_LIFE_MS = 60_000;
/** 18 decimals, by which dollars are converted to raw VORN. */
const PRICE_SCALE = 10n ** 18n;
const AMOUNT_BOUND = 2n ** 128n;
const DISALLOWED_RECIPIENT = zeroAddress;
/** The most days that one transaction can skip. */
const MOST_STEPS = 100n;

/**
 * Pools that continue an older programme. Their balances include earlier payouts, unless limited to the new business.
 */
const POOLS_WITH_SCOPE: readonly { chainId: number; contractAddress: Hex }[] = [];

export const requiresVornDailyPoolBusinessScope = (chainId: number, contractAddress: string): boolean =>
  POOLS_WITH_SCOPE.some((pool) => pool.chainId === chainId && areAddressesEqual(pool.contractAddress, contractAddress));

/** Reads all values of the pool at the same block, with the fee for exactly this amount. */
export async function readVornDailyPoolSnapshot(
  provider: Provider,
  pool: VornDailyPoolConfig,
  givenWallet: string,
  amountUWad: bigint,
  now = Date.now(),
): Promise<VornDailyPoolSnapshot> {
  const wallet = requireAddress(givenWallet, 'owner');
  const contractAddress = requireAddress(pool.contractAddress, 'daily pool');
  const call = { abi: VORN_DAILY_POOL_ABI, functionName: 'snapshotOf' } as const;
  const data = encodeFunctionData({ ...call, args: [wallet, amountUWad] });
  const [answer, nativeBalance] = await Promise.all([
    callContract(provider, contractAddress, data),
    provider.request({ method: 'eth_getBalance', params: [wallet, 'latest'] }),
  ]);
  const { version, feeMode, feeWei, ...read } = decodeFunctionResult({ ...call, data: answer as Hex });
  return {
    ...read,
    wallet,
    contractAddress,
    version: Number(version),
    scope: getVornDailyPoolScope(pool),
    fetchedAt: now,
    feeMode: Number(feeMode),
    quotedFeeWei: feeWei,
    quotedAmountUWad: amountUWad,
    nativeBalanceWei: requireQuantity(nativeBalance, 'native balance'),
  };
}

/** Limits the contract's balances to those that the programme's account releases to the wallet. */
export function scopeVornDailyPoolSnapshot(
  pool: VornDailyPoolConfig,
  snapshot: VornDailyPoolSnapshot,
  account?: VornDailyPoolAccount,
): VornDailyPoolSnapshot {
  assertSnapshotContext(pool, snapshot, snapshot.wallet);
  if (!pool.newBusinessOnly) {
    if (isScopedVornDailyPool(pool.version) || requiresVornDailyPoolBusinessScope(pool.chainId, pool.contractAddress)) {
      throw new VornDailyPoolError('INVALID_CONFIGURATION');
    }
    return snapshot;
  }
  const isUsable =
    account?.available &&
    account.businessEpoch === pool.businessEpoch &&
    account.chainId === pool.chainId &&
    areAddressesEqual(account.contractAddress, pool.contractAddress) &&
    areAddressesEqual(account.wallet, snapshot.wallet) &&
    account.balanceUWad <= snapshot.balanceUWad &&
    account.withdrawableVORN <= (snapshot.withdrawableVORN ?? 0n);
  if (!isUsable) throw new VornDailyPoolError('ACCOUNT_UNAVAILABLE');
  const { balanceUWad, withdrawableVORN, redemptionEnabled } = account;
  const { sourceAvailableUWad } = snapshot;
  const isCovered = sourceAvailableUWad < balanceUWad;
  return {
    ...snapshot,
    balanceUWad,
    withdrawableVORN,
    sourceAvailableUWad: redemptionEnabled ? (isCovered ? sourceAvailableUWad : balanceUWad) : 0n,
    needsAdvance: redemptionEnabled && snapshot.needsAdvance,
  };
}

/** Converts an amount of dollars to VORN. Throws if the price is missing or the pool's reserve is too small. */
export function getVornDailyPoolOutput(
  { priceUWad, reserveVORN }: Pick<VornDailyPoolSnapshot, 'priceUWad' | 'reserveVORN'>,
  amountUWad: bigint,
): bigint {
  const vornOut = priceUWad > 0n ? (amountUWad * PRICE_SCALE) / priceUWad : 0n;
  if (vornOut <= 0n || vornOut > reserveVORN) throw new VornDailyPoolError('INSUFFICIENT_RESERVE');
  return vornOut;
}

/** Builds the transaction that redeems dollars of the balance for VORN. */
export function buildVornDailyPoolWithdrawal(
  publicConfig: VornPublicConfig,
  givenPool: VornDailyPoolConfig,
  givenFrom: string,
  snapshot: VornDailyPoolSnapshot,
  amountUWad: bigint,
  now = Date.now(),
): VornDailyPoolTransaction {
  const { pool, from } = requirePoolContext(publicConfig, givenPool, givenFrom, snapshot);
  assertFresh(snapshot, now);
  if (snapshot.migrationOpen) throw new VornDailyPoolError('MIGRATION_OPEN');
  const { feeMode, feeVersion, quotedFeeWei = 0n, quotedAmountUWad, feeRecipient } = snapshot;
  const hasFee =
    (feeMode === 1 || feeMode === 2) &&
    feeVersion > 0n &&
    quotedFeeWei > 0n &&
    quotedAmountUWad === amountUWad &&
    !areAddressesEqual(feeRecipient, DISALLOWED_RECIPIENT);
  if (!hasFee) throw new VornDailyPoolError('FEE_UNAVAILABLE');
  if (amountUWad <= 0n || amountUWad > snapshot.balanceUWad || amountUWad >= AMOUNT_BOUND) {
    throw new VornDailyPoolError('INVALID_AMOUNT');
  }
  if (amountUWad > snapshot.sourceAvailableUWad) throw new VornDailyPoolError('SOURCE_WINDOW_LIMIT');
  if (snapshot.nativeBalanceWei <= quotedFeeWei) throw new VornDailyPoolError('INSUFFICIENT_ETH');
  const vornOut = getVornDailyPoolOutput(snapshot, amountUWad);
  const functionName = supportsVornDailyPoolWalletWithdrawal(pool.version) ? 'redeem' : 'withdraw';
  const args = [amountUWad, vornOut, MOST_STEPS, feeVersion] as const;
  const data = encodeFunctionData({ abi: VORN_DAILY_POOL_ABI, functionName, args });
  return { ...toPool(publicConfig, pool, from), value: toHex(quotedFeeWei), data };
}

/** Builds the transaction that withdraws redeemed VORN from the pool to the wallet. */
export function buildVornDailyPoolWalletWithdrawal(
  publicConfig: VornPublicConfig,
  givenPool: VornDailyPoolConfig,
  givenFrom: string,
  snapshot: VornDailyPoolSnapshot,
  amount: bigint,
  now = Date.now(),
): VornDailyPoolTransaction {
  const { pool, from } = requirePoolContext(publicConfig, givenPool, givenFrom, snapshot);
  if (!supportsVornDailyPoolWalletWithdrawal(pool.version)) throw new VornDailyPoolError('CONTEXT_CHANGED');
  assertFresh(snapshot, now);
  const { withdrawableVORN, nativeBalanceWei } = snapshot;
  const isValid = amount > 0n && amount < AMOUNT_BOUND && withdrawableVORN !== undefined && amount <= withdrawableVORN;
  if (!isValid) throw new VornDailyPoolError('INVALID_AMOUNT');
  if (nativeBalanceWei === 0n) throw new VornDailyPoolError('INSUFFICIENT_ETH');
  const call = { abi: VORN_DAILY_POOL_ABI, functionName: 'withdrawToWallet' } as const;
  return { ...toPool(publicConfig, pool, from), value: '0x0', data: encodeFunctionData({ ...call, args: [amount] }) };
}

/** Builds the transaction that skips used-up days, so that later ones can be redeemed. */
export function buildVornDailyPoolAdvanceCursor(
  publicConfig: VornPublicConfig,
  givenPool: VornDailyPoolConfig,
  givenFrom: string,
  snapshot: VornDailyPoolSnapshot,
): VornDailyPoolTransaction {
  const { pool, from } = requirePoolContext(publicConfig, givenPool, givenFrom, snapshot);
  if (!snapshot.needsAdvance) throw new VornDailyPoolError('NO_CURSOR_ADVANCE');
  const call = { abi: VORN_DAILY_POOL_ABI, functionName: 'advanceWithdrawalCursor' } as const;
  return { ...toPool(publicConfig, pool, from), data: encodeFunctionData({ ...call, args: [from, MOST_STEPS] }) };
}

function requirePoolContext(
  publicConfig: VornPublicConfig,
  givenPool: VornDailyPoolConfig,
  givenFrom: string,
  snapshot: VornDailyPoolSnapshot,
) {
  const pool = parseVornDailyPoolConfig(givenPool, publicConfig);
  const from = requireAddress(givenFrom, 'sender');
  assertSnapshotContext(pool, snapshot, from);
  return { pool, from };
}

function assertSnapshotContext(pool: VornDailyPoolConfig, snapshot: VornDailyPoolSnapshot, wallet: string): void {
  const { version, scope } = snapshot;
  const mayMissVersion = !supportsVornDailyPoolWalletWithdrawal(pool.version);
  const mayMissScope = !isScopedVornDailyPool(pool.version);
  const isSame =
    areAddressesEqual(snapshot.wallet, wallet) &&
    areAddressesEqual(snapshot.contractAddress, pool.contractAddress) &&
    (version === undefined ? mayMissVersion : version === pool.version) &&
    (scope === undefined ? mayMissScope : scope === getVornDailyPoolScope(pool));
  if (!isSame) throw new VornDailyPoolError('CONTEXT_CHANGED');
}

function assertFresh({ fetchedAt }: VornDailyPoolSnapshot, now: number): void {
  if (now < fetchedAt || now - fetchedAt > VORN_DAILY_POOL_QUOTE_LIFE_MS) throw new VornDailyPoolError('QUOTE_EXPIRED');
}

const toPool = ({ chainHex: chainId }: VornPublicConfig, { contractAddress }: VornDailyPoolConfig, from: Hex) => ({
  from,
  to: requireAddress(contractAddress, 'daily pool'),
  chainId,
});
