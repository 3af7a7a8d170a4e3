/*
 * Drives the app's staking service against a local chain and compares its state with what the
 * token and the staking contract report. The chain is started once, so stakes carry over and the
 * tests depend on their order. The fourth test expects a stake of zero and leaves 40 VORN, of
 * which the fifth withdraws 15 and checks that 25 remain. Approvals are answered from a list
 * prepared before the steps, while back-end records arrive later and are waited for.
 */
import { VORN_STAKING_ABI } from '@nembra/vorn-protocol';
import {
  type connectToChain,
  controlWorld,
  type LocalWorld,
  testWallets,
  VORN_CHAIN_ID,
  vornPlaces,
  vornTokens,
} from 'local-world';
import { encodeFunctionData, erc20Abi, type Hex, parseEther, parseUnits } from 'viem';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { answerInTurn, restartVornPhone, startVornPhone, stopVornPhone } from '~/test/startVornPhone';

const [wallet] = testWallets.funded.addresses;
const [other] = testWallets.manyAccounts.addresses;
const { address: vorn } = vornTokens.vorn;
const { staking } = vornPlaces;
const whole = (amount: string) => parseUnits(amount, 18);
const DAY_SECONDS = 86_400;

let world: LocalWorld;
let chain: ReturnType<typeof connectToChain>;
const control = () => controlWorld(world.url);
const pass = (seconds: number) => control().run('world', 'moveClock', { seconds });
const balanceOf = (owner: Hex) =>
  chain.readContract({ address: vorn, abi: erc20Abi, functionName: 'balanceOf', args: [owner] });
/**
 * Reads the contract directly, as a yardstick that does not depend on the service's state.
 */
const readStake = async (owner: Hex) => {
  const call = { address: staking, abi: VORN_STAKING_ABI, functionName: 'accountOf', args: [owner] } as const;
  const [staked, reward, isAutomatic] = await chain.readContract(call);
  return { staked, reward, isAutomatic };
};
/**
 * Loads once before returning, so that a test can check the pool and the stake straight away.
 */
const service = async (config: Parameters<typeof import('.')['getVornStaking']>[0]) => {
  const stake = (await import('.')).getVornStaking(config, wallet);
  await stake.load();
  return stake;
};

beforeAll(async () => {
  ({
    world,
    chains: [chain],
  } = await startAppWorld(VORN_CHAIN_ID));
  // Set once for the whole run, since the cleanup after each test does not restore mocks.
  for (const method of ['log', 'error', 'warn'] as const) vi.spyOn(console, method).mockReturnValue();
  await chain.setBalance({ address: wallet, value: parseEther('1') });
  for (const owner of [wallet, other]) await chain.mint({ token: vorn, to: owner, amount: whole('1000') });
});
afterEach(async () => {
  await control().setScenario('vorn', 'normal');
  await stopVornPhone();
});
afterAll(() => world.stop());

/** Stakes from another wallet, without the app. */
async function stakeElsewhere(amount: bigint): Promise<void> {
  await chain.impersonateAccount({ address: other });
  const approve = encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [staking, amount] });
  const stake = encodeFunctionData({ abi: VORN_STAKING_ABI, functionName: 'stake', args: [amount] });
  // The order matters: the contract can take the tokens only after the approval.
  for (const [to, data] of [
    [vorn, approve],
    [staking, stake],
  ] as const) {
    // A gas estimate at this moment is too low, because the rewards begin a second later.
    const hash = await chain.sendTransaction({ account: other, to, data, gas: 500_000n });
    // A reverted transaction also yields a receipt without throwing, so the status has to be
    // checked.
    expect(await chain.waitForTransactionReceipt({ hash })).toMatchObject({ status: 'success' });
  }
}

it('shares the rewards by stake, and pays out each step to the smallest unit', async () => {
  const config = await startVornPhone(testWallets.funded);
  const stake = await service(config);
  expect(stake.state).toMatchObject({ pool: { status: 'ACTIVE' }, stake: { stakedRaw: 0n }, activeRecords: [] });
  const before = await balanceOf(wallet);
  answerInTurn(Array(10).fill('yes'));
  // Pressed twice at once, the step must run once: the balance falls by 300 and not by 600. An
  // allowance of zero afterwards shows that no more than the staked amount was approved.
  await Promise.all([stake.stake(whole('300')), stake.stake(whole('300'))]);
  await stakeElsewhere(whole('100'));
  expect(stake.state).toMatchObject({ actionError: undefined, stake: { stakedRaw: whole('300'), allowanceRaw: 0n } });
  expect(before - (await balanceOf(wallet))).toBe(whole('300'));

  await pass(30 * DAY_SECONDS);
  // The reads below are made against the latest block, so one is mined after the clock has moved.
  await chain.mine({ blocks: 1 });
  // Stakes of 300 and 100 earn in the ratio 3 to 1. Four digits allow a deviation below 0.00005,
  // which leaves room for a head start of a few seconds in 2,592,000.
  const [own, others] = [await readStake(wallet), await readStake(other)];
  // The first wallet has earned for a few seconds longer.
  expect(Number(own.reward) / Number(others.reward)).toBeCloseTo(3, 4);
  // If the step's own load is still running, a new call would only join it.
  await vi.waitFor(() => expect(stake.state.isLoading).toBe(false));
  await stake.load();
  // Not an exact match, because the reward can have grown between the two reads.
  expect(stake.state.stake?.rewardRaw).toBeGreaterThanOrEqual(own.reward);
  expect(stake.state.activeRecords).toMatchObject([{ currentStakedRaw: String(whole('300')) }]);

  await stake.compound();
  const compounded = (await readStake(wallet)).staked;
  // In whole units, greater than the sum less one means at least the sum: no unit of the reward
  // read earlier may be lost in compounding.
  expect(compounded).toBeGreaterThan(whole('300') + own.reward - 1n);
  expect(stake.state).toMatchObject({ automationCompleted: 'compound', stake: { stakedRaw: compounded } });

  await pass(DAY_SECONDS);
  const beforeClaim = await balanceOf(wallet);
  await stake.claimReward();
  // Gas is not paid in VORN, so the difference is exactly the reward that was paid out.
  const claimed = (await balanceOf(wallet)) - beforeClaim;
  await vi.waitFor(() => expect(stake.state.activeRecords?.[0]?.rewardClaimedRaw).toBe(String(claimed)), 30_000);

  await stake.withdraw(whole('100'));
  // A partial withdrawal brings the 100 and no reward with it; what has been earned stays in the
  // contract until it is claimed, compounded or paid out by the exit.
  expect(await balanceOf(wallet)).toBe(beforeClaim + claimed + whole('100'));
  await pass(DAY_SECONDS);
  await stake.exit();
  expect(stake.state).toMatchObject({ automationCompleted: 'exit', stake: { stakedRaw: 0n, rewardRaw: 0n } });
  await vi.waitFor(() => expect(stake.state.exitedRecords).toHaveLength(1), 30_000);
  const [record] = stake.state.exitedRecords ?? [];
  // The record covers the stake's whole life, so both totals together must explain the final
  // balance. The compounded reward counts once, as part of the withdrawn stake.
  const paid = BigInt(record?.totalWithdrawnRaw ?? 0) + BigInt(record?.rewardClaimedRaw ?? 0);
  expect(await balanceOf(wallet)).toBe(before - whole('300') + paid);

  const misled = await service({ ...config, vornDecimals: 20 });
  // With 20 decimals, 1 VORN becomes 10^20 units, which the real token with 18 decimals would
  // treat as 100 VORN. The step has to stop before that amount is staked.
  await misled.stake(parseUnits('1', 20));
  expect(misled.state.actionError?.message).toContain('other decimals');
  // The programme may name a token whose contract does not exist yet.
  answerInTurn(['yes', 'yes']);
  // `other` is a plain wallet address without a contract behind it. The stake must succeed
  // regardless, and leaves 1 VORN for the next test to exit.
  const early = await service({ ...config, usdtToken: other, usdtCodeHash: undefined });
  expect(await early.stake(whole('1'))).toBe(true);
});

it("withdraws the remainder after another phone's withdrawal, and does not report a shortfall", async () => {
  const config = await startVornPhone(testWallets.funded);
  const stake = await service(config);
  answerInTurn(Array(3).fill('yes'));
  await stake.stake(whole('100'));
  await chain.impersonateAccount({ address: wallet });
  const data = encodeFunctionData({ abi: VORN_STAKING_ABI, functionName: 'withdraw', args: [whole('60')] });
  // Sent past the app. Of the 101 VORN staked, 41 remain, and the exit has to manage with those
  // instead of insisting on the larger amount.
  const hash = await chain.sendTransaction({ account: wallet, to: staking, data, gas: 500_000n });
  await chain.waitForTransactionReceipt({ hash });
  await stake.exit();
  expect(stake.state).toMatchObject({ automationError: undefined, automationCompleted: 'exit' });
});

it('lets the keeper compound once the day is settled, until that is switched off', async () => {
  const stake = await service(await startVornPhone(testWallets.funded));
  answerInTurn(Array(10).fill('yes'));
  await stake.stake(whole('50'));
  await stake.setAutoCompound(true);
  expect(stake.state).toMatchObject({ automationCompleted: 'enable', stake: { isAutomatic: true } });
  await pass(8 * DAY_SECONDS);
  // The keeper acts as part of settling the day, so moving the clock alone would not compound
  // anything.
  await control().run('vorn', 'settleDay', {});
  const { staked } = await readStake(wallet);
  expect(staked).toBeGreaterThan(whole('50'));
  await stake.setAutoCompound(false);
  expect(stake.state).toMatchObject({ automationCompleted: 'disable', stake: { isAutomatic: false } });
  await pass(8 * DAY_SECONDS);
  await control().run('vorn', 'settleDay', {});
  // The same eight days and settlement as before, but now the stake must be unchanged to the last
  // unit.
  expect((await readStake(wallet)).staked).toBe(staked);
  // Leaves no stake behind, because the next test expects to begin at zero.
  await stake.exit();
});

it('continues with the stake when it was refused or killed after the approval', async () => {
  let stake = await service(await startVornPhone(testWallets.funded));
  const before = await balanceOf(wallet);
  // Approves the allowance and refuses the stake. The refusal is not an error, and the allowance
  // of 40 remains for the next attempt.
  answerInTurn(['yes', 'no']);
  await stake.stake(whole('40'));
  expect(stake.state).toMatchObject({ actionError: undefined, stake: { allowanceRaw: whole('40'), stakedRaw: 0n } });

  answerInTurn(['later']);
  // Not awaited: the request for the stake stays unanswered until the app is restarted. Reaching
  // the stage 'stake' shows that the approval was not asked for again.
  stake.stake(whole('40'));
  await vi.waitFor(() => expect(stake.state.stage).toBe('stake'), 30_000);
  stake = await service(await restartVornPhone(testWallets.funded));
  // The wallet may not know yet that the approval is in a block.
  const isSettled = async () => {
    await stake.load();
    expect(stake.state).toMatchObject({ pendingTransaction: undefined, stake: { allowanceRaw: whole('40') } });
  };
  await vi.waitFor(isSettled, { timeout: 20_000, interval: 300 });
  const answers: ('yes' | 'no')[] = ['yes', 'no'];
  answerInTurn(answers);
  await stake.stake(whole('40'));
  // Answers are taken out of the list as they are used. One is left, so the user was asked for the
  // stake alone and not for a second approval.
  expect(answers).toEqual(['no']);
  // Three attempts were made, but 40 VORN left the wallet once.
  expect(before - (await balanceOf(wallet))).toBe(whole('40'));
});

it("returns the stake when no new stakes are accepted, and while the back end's records cannot be read", async () => {
  await control().setScenario('vorn', 'staking-closed');
  const stake = await service(await startVornPhone(testWallets.funded));
  answerInTurn(Array(3).fill('yes'));
  await stake.stake(whole('10'));
  expect(stake.state.actionError?.message).toContain('takes nothing new');
  await control().setScenario('vorn', 'no-earnings');
  // Paused on the contract as well, to show that a withdrawal works even then.
  await control().run('vorn', 'pauseStaking', { isPaused: true });
  await stake.withdraw(whole('15'));
  await vi.waitFor(
    () => expect(stake.state).toMatchObject({ automationError: undefined, bookError: { status: 503 } }),
    30_000,
  );
  // The 40 left by the previous test less 15; the refused 10 were not added.
  expect((await readStake(wallet)).staked).toBe(whole('25'));
  // The cleanup resets the scenario but not this pause, and the next test has to stake.
  await control().run('vorn', 'pauseStaking', { isPaused: false });
});

it("shows the stake after a step, and ends the step, however long the back end's records take", async () => {
  const stake = await service(await startVornPhone(testWallets.funded));
  answerInTurn(['yes', 'yes']);
  await stake.stake(whole('10'));
  const staked = stake.state.stake?.stakedRaw ?? 0n;
  const send = globalThis.fetch;
  let pages = 0;
  // Only the records are faked. Their pages do not end, while other requests go through to the
  // real back end.
  const fetch = vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
    if (!String(url).includes('/staking/records')) return send(url, init);
    // Without a timer between pages, a chain of promises that resolve at once could keep other
    // timers from running.
    await new Promise((resolve) => setTimeout(resolve, 1));
    // The cursor differs from page to page, so the list cannot be recognised as endless by a
    // repeated one.
    return Response.json({ data: { items: [], hasMore: true, nextCursor: `page ${++pages}` } });
  });
  answerInTurn(['yes']);
  await stake.withdraw(whole('4'));
  // The step has ended and the stake is down by 4 without waiting for the records, whose failure
  // is reported separately in `bookError`.
  expect(stake.state).toMatchObject({ action: undefined, stake: { stakedRaw: staked - whole('4') } });
  await vi.waitFor(() => expect(stake.state.bookError?.message).toContain('do not end'), 30_000);
  fetch.mockRestore();
});
