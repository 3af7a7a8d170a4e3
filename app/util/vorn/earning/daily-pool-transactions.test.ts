import {
  getVornDailyPoolScope,
  parseVornDailyPoolAccount,
  type VornDailyPoolConfig,
  type VornPublicConfig,
  type VornWalletSession,
} from '@nembra/vorn-protocol';
import { expect, it, onTestFinished, vi } from 'vitest';
import { getVornDailyPoolRecordsPage } from './daily-pool';
import {
  buildVornDailyPoolAdvanceCursor,
  buildVornDailyPoolWalletWithdrawal,
  buildVornDailyPoolWithdrawal,
  scopeVornDailyPoolSnapshot,
  type VornDailyPoolSnapshot,
} from './daily-pool-transactions';

const addressOf = (digit: string) => `0x${digit.repeat(40)}` as const;
const wallet = addressOf('a');
const config = { chainId: 10, chainHex: '0xa' } as unknown as VornPublicConfig;
const pool: VornDailyPoolConfig = {
  contractAddress: addressOf('b'),
  version: 5,
  chainId: 10,
  newBusinessOnly: true,
  businessEpoch: 'one',
};
const NOW = 1_000_000;
const snapshot: VornDailyPoolSnapshot = {
  wallet,
  contractAddress: pool.contractAddress,
  version: 5,
  scope: getVornDailyPoolScope(pool),
  fetchedAt: NOW,
  migrationOpen: false,
  feeMode: 1,
  feeVersion: 1n,
  quotedFeeWei: 100n,
  quotedAmountUWad: 50n,
  feeRecipient: addressOf('c'),
  balanceUWad: 80n,
  sourceAvailableUWad: 60n,
  nativeBalanceWei: 101n,
  priceUWad: 5n * 10n ** 17n,
  reserveVORN: 1000n,
  withdrawableVORN: 7n,
  needsAdvance: false,
};
const codeOf = (run: () => unknown) => {
  try {
    run();
    return undefined;
  } catch (error) {
    return (error as { code?: string }).code;
  }
};

it.each<[string, Partial<VornDailyPoolSnapshot>, bigint?, number?]>([
  ['CONTEXT_CHANGED', { wallet: addressOf('d') }],
  ['CONTEXT_CHANGED', { scope: undefined }],
  ['QUOTE_EXPIRED', { migrationOpen: true }, 50n, 60_001],
  ['QUOTE_EXPIRED', {}, 50n, -1],
  ['MIGRATION_OPEN', { migrationOpen: true, feeMode: 3 }],
  ['FEE_UNAVAILABLE', {}, 49n],
  ['FEE_UNAVAILABLE', { feeRecipient: addressOf('0') }],
  ['INVALID_AMOUNT', { balanceUWad: 49n, sourceAvailableUWad: 0n }],
  ['SOURCE_WINDOW_LIMIT', { sourceAvailableUWad: 49n, nativeBalanceWei: 0n }],
  ['INSUFFICIENT_ETH', { nativeBalanceWei: 100n }],
  ['INSUFFICIENT_RESERVE', { reserveVORN: 99n }],
  ['INSUFFICIENT_RESERVE', { priceUWad: 0n }],
])('a redemption fails with %s for %o', (code, change, amount = 50n, later = 0) => {
  const redeem = () =>
    buildVornDailyPoolWithdrawal(config, pool, wallet, { ...snapshot, ...change }, amount, NOW + later);
  expect(codeOf(redeem)).toBe(code);
});

it('sends the fee only with a redemption', () => {
  expect(buildVornDailyPoolWithdrawal(config, pool, wallet, snapshot, 50n, NOW + 60_000).value).toBe('0x64');
  expect(buildVornDailyPoolWalletWithdrawal(config, pool, wallet, snapshot, 7n, NOW).value).toBe('0x0');
  expect(codeOf(() => buildVornDailyPoolWalletWithdrawal(config, pool, wallet, snapshot, 8n, NOW))).toBe(
    'INVALID_AMOUNT',
  );
  const full = { ...snapshot, needsAdvance: true };
  expect(buildVornDailyPoolAdvanceCursor(config, pool, wallet, full)).not.toHaveProperty('value');
  expect(codeOf(() => buildVornDailyPoolAdvanceCursor(config, pool, wallet, snapshot))).toBe('NO_CURSOR_ADVANCE');
});

it("limits the amounts to those of the programme's account", () => {
  const answer = {
    ...pool,
    wallet,
    balanceUWad: '55',
    withdrawableVORNRaw: '7',
    available: true,
    redemptionEnabled: true,
    withdrawalEnabled: true,
    availabilityReason: '',
  };
  const read = (change: object = {}) => parseVornDailyPoolAccount({ ...answer, ...change }, pool, wallet);
  expect(scopeVornDailyPoolSnapshot(pool, snapshot, read())).toMatchObject({
    balanceUWad: 55n,
    sourceAvailableUWad: 55n,
  });
  const closed = scopeVornDailyPoolSnapshot(
    pool,
    { ...snapshot, needsAdvance: true },
    read({ redemptionEnabled: false }),
  );
  expect(closed).toMatchObject({ sourceAvailableUWad: 0n, needsAdvance: false });
  expect(codeOf(() => scopeVornDailyPoolSnapshot(pool, snapshot, read({ balanceUWad: '81' })))).toBe(
    'ACCOUNT_UNAVAILABLE',
  );
  expect(codeOf(() => scopeVornDailyPoolSnapshot({ ...pool, newBusinessOnly: false }, snapshot))).toBe(
    'INVALID_CONFIGURATION',
  );
  for (const change of [{ available: false }, { availabilityReason: 'a\nb' }, { wallet: addressOf('d') }]) {
    expect(codeOf(() => read(change))).toBe('INVALID_RESPONSE');
  }
});

it('reads the records of a pool that is older than the business epochs', async () => {
  const items = [{ id: 'one', kind: 'REDEMPTION', occurredAt: '2026-12-01T00:00:00Z' }];
  const answer = Response.json({ data: { items, businessEpoch: null } });
  const fetch = vi.spyOn(globalThis, 'fetch').mockResolvedValue(answer);
  onTestFinished(() => fetch.mockRestore());
  const oldPool = { ...pool, version: 3, newBusinessOnly: false, businessEpoch: undefined };
  const session = { wallet, chainId: 10, tokenType: 'Bearer', accessToken: 'token' } as VornWalletSession;
  expect(await getVornDailyPoolRecordsPage(oldPool, session, {})).toMatchObject({ items });
});
