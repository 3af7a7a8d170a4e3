/*
 * Drives the daily pool from quote to withdrawal against a local chain and back end, and compares
 * its state with what the contracts report. Before each test, 30 and 20 dollars are booked for the
 * wallet and a phone is started with a freshly loaded `pool`. The world outlives the single test,
 * so tests that change the fee, the price or the reserve put them back, and those that measure a
 * payment compare balances before and after. Approval requests are answered through
 * `answerInTurn`.
 */
import { VORN_DAILY_POOL_ABI } from '@nembra/vorn-protocol';
import {
  type connectToChain,
  controlWorld,
  type LocalWorld,
  testWallets,
  VORN_CHAIN_ID,
  VORN_ROOT_WALLET,
  vornPlaces,
  vornTokens,
} from 'local-world';
import { erc20Abi, parseEther, parseUnits } from 'viem';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import { startAppWorld } from '~/test/startAppWorld';
import { answerInTurn, restartVornPhone, startVornPhone, stopVornPhone } from '~/test/startVornPhone';
import type { VornDailyPool } from './VornDailyPool';

const [wallet] = testWallets.funded.addresses;
const whole = (amount: string) => parseUnits(amount, 18);

let world: LocalWorld;
let chain: ReturnType<typeof connectToChain>;
let pool: VornDailyPool;
/**
 * A function, because `world` is assigned only in `beforeAll`.
 */
const control = () => controlWorld(world.url);
const setPool = (functionName: string, ...args: unknown[]) => control().run('vorn', 'setPool', { functionName, args });
const balanceOf = () =>
  chain.readContract({ address: vornTokens.vorn.address, abi: erc20Abi, functionName: 'balanceOf', args: [wallet] });
/**
 * Asks the contract directly, without the store under test, so that it can confirm what the store
 * shows.
 */
const readPool = () => {
  const call = { address: vornPlaces.pool, abi: VORN_DAILY_POOL_ABI, functionName: 'snapshotOf' } as const;
  return chain.readContract({ ...call, args: [wallet, 0n] });
};
/**
 * Replaces the shared `pool`. A failed load does not throw here, since `load` puts its error into
 * `loadError`.
 */
const open = async (config: Parameters<typeof import('.')['getVornDailyPool']>[0]) => {
  pool = (await import('.')).getVornDailyPool(config, wallet);
  await pool.load();
};
/**
 * Counts the controller's transactions whatever their status, so an equal count before and after
 * means that none was added.
 */
const countSent = () => EngineHolder.context.TransactionController.state.transactions.length;

beforeAll(async () => {
  ({
    world,
    chains: [chain],
  } = await startAppWorld(VORN_CHAIN_ID));
  for (const method of ['log', 'error', 'warn'] as const) vi.spyOn(console, method).mockReturnValue();
  await chain.setBalance({ address: wallet, value: parseEther('1') });
});
beforeEach(async () => {
  await setPool('book', wallet, [String(whole('30')), String(whole('20'))]);
  await open(await startVornPhone(testWallets.funded, VORN_ROOT_WALLET));
});
afterEach(async () => {
  await control().setScenario('vorn', 'normal');
  await stopVornPhone();
});
afterAll(() => world.stop());

it('takes exactly the quoted fee, and brings the promised VORN to the wallet', async () => {
  expect(pool.state.snapshot).toMatchObject({ balanceUWad: whole('50'), withdrawableVORN: 0n });
  await pool.quote(whole('40'));
  const { quote } = pool.state;
  // At a price of 0.5 dollars, 40 dollars give 40 / 0.5 = 80 VORN.
  expect(quote).toMatchObject({ vornOut: whole('80'), snapshot: { quotedFeeWei: parseEther('0.0001') } });
  const collected = await chain.getBalance({ address: vornPlaces.treasury });
  const before = await balanceOf();
  answerInTurn(['yes', 'yes']);
  // Stands for a double tap: the first call sets `action` before it waits for anything, so the
  // second returns at once. The exact fee and the remaining 50 - 40 = 10 dollars below show that
  // only one redemption went through.
  await Promise.all([pool.redeem(), pool.redeem()]);
  expect(pool.state).toMatchObject({ error: undefined, completed: { action: 'redeem', vornRaw: whole('80') } });
  expect((await chain.getBalance({ address: vornPlaces.treasury })) - collected).toBe(parseEther('0.0001'));
  expect(pool.state.snapshot).toMatchObject({ balanceUWad: whole('10'), withdrawableVORN: whole('80') });

  await pool.withdrawToWallet();
  expect((await balanceOf()) - before).toBe(whole('80'));
  expect(pool.state).toMatchObject({ snapshot: { withdrawableVORN: 0n }, completed: { action: 'withdraw' } });
  // `load` does not wait for the records, so they may arrive after the step has ended. The newest
  // comes first.
  await vi.waitFor(() => expect(pool.state.records.map(({ kind }) => kind)).toEqual(['WITHDRAWAL', 'REDEMPTION']));
});

it('sends nothing on terms that have expired or changed', async () => {
  const sent = countSent();
  // This approval is there to be given if a request appears. The equal count at the end therefore
  // shows that the terms stopped each attempt, not a missing answer.
  answerInTurn(['yes']);
  await pool.quote(whole('10'));
  // The quote was taken under the old fee. `redeem` reads the terms again, refuses, and leaves the
  // new quote with 0.0003 in the state.
  await setPool('setFee', 1, String(parseEther('0.0003')));
  await pool.redeem();
  expect(pool.state).toMatchObject({
    error: { code: 'QUOTE_EXPIRED' },
    quote: { snapshot: { quotedFeeWei: parseEther('0.0003') } },
  });
  await setPool('setFee', 1, String(parseEther('0.0001')));

  await pool.quote(whole('10'));
  // Freezes the clock 61 seconds ahead, so the quote is too old although fee and price have not
  // changed.
  const now = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 61_000);
  await pool.redeem();
  now.mockRestore();
  expect(pool.state.error).toMatchObject({ code: 'QUOTE_EXPIRED' });

  await pool.quote(whole('10'));
  // The reserve disappears after the quote, so the failure belongs to the step and shows in
  // `error`. With a price of 0 further down, the quote itself fails and shows in `quoteError`.
  await setPool('drain', vornPlaces.treasury);
  await pool.redeem();
  expect(pool.state.error).toMatchObject({ code: 'INSUFFICIENT_RESERVE' });
  await chain.mint({ token: vornTokens.vorn.address, to: vornPlaces.pool, amount: whole('1000000') });

  await setPool('setPrice', '0');
  await pool.quote(whole('10'));
  expect(pool.state.quoteError).toMatchObject({ code: 'INSUFFICIENT_RESERVE' });
  await setPool('setPrice', String(whole('0.5')));
  expect(countSent()).toBe(sent);
});

it('sends no redemption that a changed fee would make fail', async () => {
  const sent = countSent();
  await pool.quote(whole('10'));
  // Leaves the approval open, so that the fee can change after `redeem` has compared its terms but
  // before the user agrees.
  answerInTurn(['later']);
  const redeeming = pool.redeem();
  await vi.waitFor(
    () => expect(Object.keys(EngineHolder.context.ApprovalController.state.pendingApprovals)).toHaveLength(1),
    30_000,
  );
  await setPool('setFee', 1, String(parseEther('0.0001')));
  answerInTurn(['yes']);
  await redeeming;
  expect(pool.state).toMatchObject({ error: { code: 'would_fail' }, completed: undefined });
  expect(countSent()).toBe(sent);
});

it('follows a redemption of an earlier run to its end, also when it is sped up', async () => {
  await pool.quote(whole('10'));
  const { withdrawableVORN } = await readPool();
  // Without new blocks the redemption stays pending, so that the restart meets an unfinished
  // transaction.
  await control().setBlocks({ chainId: VORN_CHAIN_ID, blocks: 'manual' });
  answerInTurn(['yes']);
  // Not awaited: it cannot end before the blocks continue, and the restart comes first.
  pool.redeem();
  await vi.waitFor(() => expect(pool.state.submittedHash).toBeDefined(), 30_000);
  await open(await restartVornPhone(testWallets.funded));
  // `pool` is a new object here, so this hash can only come from the pending transaction it has
  // found.
  await vi.waitFor(() => expect(pool.state.submittedHash).toBeDefined(), 30_000);
  const { TransactionController } = EngineHolder.context;
  const pending = TransactionController.state.transactions.find(({ hash }) => hash === pool.state.submittedHash);
  await TransactionController.speedUpTransaction(pending!.id);
  await control().setBlocks({ chainId: VORN_CHAIN_ID, blocks: 'instant' });
  await vi.waitFor(() => expect(pool.state.submittedHash).toBeUndefined(), 30_000);
  // The new store has no quote, so the 10 / 0.5 = 20 VORN are read from the transaction's data.
  expect(pool.state).toMatchObject({ error: undefined, completed: { action: 'redeem', vornRaw: whole('20') } });
  expect((await readPool()).withdrawableVORN - withdrawableVORN).toBe(whole('20'));
});

it('allows the next step after one that has ended while the wallet was locked', async () => {
  const { Authentication } = await import('~/core/Authentication');
  await pool.quote(whole('10'));
  await control().setBlocks({ chainId: VORN_CHAIN_ID, blocks: 'manual' });
  answerInTurn(['yes']);
  const redeeming = pool.redeem();
  await vi.waitFor(() => expect(pool.state.submittedHash).toBeDefined(), 30_000);
  await Authentication.lockApp();
  // Moves the clock 121 seconds ahead so that the wait for the unmined transaction gives up.
  // `redeem` still resolves, because a step puts its error into the state.
  const now = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 121_000);
  await redeeming;
  now.mockRestore();

  await Authentication.unlockWallet({ password: testWallets.funded.password });
  await control().setBlocks({ chainId: VORN_CHAIN_ID, blocks: 'instant' });
  const readStatus = () => EngineHolder.context.TransactionController.state.transactions.at(-1)?.status;
  await vi.waitFor(() => expect(readStatus()).toBe('confirmed'), 30_000);
  // This load finds no pending transaction any more and clears the hash that the abandoned step
  // had left.
  await pool.load();
  expect(pool.state).toMatchObject({ action: undefined, submittedHash: undefined });
});

it('skips used-up days before it allows later ones', async () => {
  await setPool('book', wallet, Array(110).fill(String(whole('1'))));
  await pool.load();
  // Takes all that can be redeemed before the cursor moves. The two approvals are for this
  // redemption and for the advance.
  await pool.quote(pool.state.snapshot?.sourceAvailableUWad);
  answerInTurn(['yes', 'yes']);
  await pool.redeem();
  expect(pool.state.snapshot).toMatchObject({ sourceAvailableUWad: 0n, needsAdvance: true });
  await pool.advanceCursor();
  expect(pool.state.snapshot).toMatchObject({ needsAdvance: false });
  expect(pool.state.snapshot?.sourceAvailableUWad).toBe(pool.state.snapshot?.balanceUWad);
  // Keeps the equality above from holding merely because both sides are zero.
  expect(pool.state.snapshot?.balanceUWad).toBeGreaterThan(0n);
});

it("adds up a team's earnings, entry by entry, and books them in the pool", async () => {
  const { getVornEarningsLedger, getVornEarningsSummary, getVornTeam } = await import('~/util/vorn/earning');
  const { config } = pool.context;
  const [member] = testWallets.manyAccounts.addresses;
  await control().run('vorn', 'recordPurchase', { wallet: member, inviter: wallet, usdt: '2000' });
  // Read before the days are settled, so that the difference at the end contains their earnings
  // only.
  const before = (await readPool()).balanceUWad;
  for (let day = 0; day < 12; day++) await control().run('vorn', 'settleDay', {});
  const { withRestoredVornSession } = await import('~/util/vorn');
  const read = <Answer>(call: (session: Parameters<typeof getVornTeam>[1]) => Promise<Answer>) =>
    withRestoredVornSession(wallet, config.chainId, call);

  const team = await read((session) => getVornTeam(config, session));
  // USDT has 6 decimals here: 2000 USDT are 2000000000 raw.
  expect(team).toMatchObject({ teamLevel: 'V1', communityUsdtRaw: '2000000000' });
  expect(team.directReferrals).toMatchObject([{ wallet: member, branchPerformanceUsdtRaw: '2000000000' }]);

  const { categories } = await read((session) => getVornEarningsSummary(config, session));
  for (const { category, amountRaw } of categories) {
    const items = new Map<string, bigint>();
    let cursor: string | undefined;
    let count = 0;
    do {
      // A small page makes the loop follow `nextCursor`, which ends it when it is null.
      const query = { category, cursor, limit: 5 };
      const page = await read((session) => getVornEarningsLedger(config, session, query));
      for (const item of page.items) items.set(item.id, BigInt(item.amountRaw));
      count += page.items.length;
      cursor = page.nextCursor ?? undefined;
    } while (cursor);
    // The map keeps one item per id, so an entry that appeared on two pages would make `count`
    // larger than the map.
    expect(count).toBe(items.size);
    expect(String([...items.values()].reduce((sum, amount) => sum + amount, 0n))).toBe(amountRaw);
  }
  // 2000 USDT earn 4 a day: 10 % of that goes to the inviter, and 5 % to the team's level.
  expect((await readPool()).balanceUWad - before).toBe(12n * whole('0.6'));
});

it.each([
  ['no-pool', { metadata: null }],
  ['changed-epoch', { loadError: { errorCode: 'BUSINESS_SCOPE_CHANGED' } }],
])('under "%s" shows no balance', async (scenario, state) => {
  await control().setScenario('vorn', scenario);
  const { getVornPublicConfig } = await import('~/util/vorn');
  // `beforeEach` has opened the pool under the normal scenario, so the config is fetched again and
  // a pool opened under the new one.
  await open(await getVornPublicConfig());
  expect(pool.state).toMatchObject(state);
});

it('an older pool sends the VORN at once', async () => {
  await control().setScenario('vorn', 'older-pool');
  const { getVornPublicConfig } = await import('~/util/vorn');
  await control().run('vorn', 'recordPurchase', { wallet, usdt: '1000' });
  await control().run('vorn', 'settleDay', {});
  await open(await getVornPublicConfig());
  const before = await balanceOf();
  await pool.quote(whole('1'));
  answerInTurn(['yes']);
  await pool.redeem();
  expect(pool.state.error).toBeUndefined();
  // 1 dollar at 0.5 gives 2 VORN, which arrive without a call of `withdrawToWallet`.
  expect((await balanceOf()) - before).toBe(whole('2'));
});
