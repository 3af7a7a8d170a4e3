import type { InternalAccount } from '@nembra/primitives';
import type { connectToChain, controlWorld, LocalWorld } from 'local-world';
import { judgedTokens, TIVRA_CHAIN_ID, tivraToken } from 'local-world/addresses';
import { erc20Abi, parseEther } from 'viem';
import { afterAll, beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import { toggleBasicFunctionality } from '~/actions/settings';
import { secureStorage } from '~/platform/secure-storage';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine } from '~/test/startEngine';

const FRIEND = 'HARBOR7';

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let ethereum: ReturnType<typeof connectToChain>;
let wallet: RunningWallet;
let signed: string[];
let account: InternalAccount;
let subscriptionId: string;
beforeAll(async () => {
  ({
    world,
    control,
    chains: [ethereum],
  } = await startAppWorld(1, 137));
  wallet = await startEngine();
  const { accountTreeInitService } = await import('~/core/AccountTreeInitService');
  await accountTreeInitService.initializeAccountTree();
  signed = [];
  const { KeyringController, AccountsController } = wallet.Engine.context;
  const sign = KeyringController.signPersonalMessage.bind(KeyringController);
  vi.spyOn(KeyringController, 'signPersonalMessage').mockImplementation((message) => {
    signed.push(Buffer.from(message.data.slice(2), 'hex').toString());
    return sign(message);
  });
  account = AccountsController.getSelectedAccount();
}, 180_000);
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await world.stop();
});

const rewards = () => wallet.Engine.context.RewardsController;
const readMember = (of: object) => control.run('rewards', 'readMember', of);

it("joins with a friend's code, and explains why when it cannot", async () => {
  await rewards().handleAuthenticationTrigger('test');
  expect(await rewards().getCandidateSubscriptionId()).toBeNull();
  expect(signed).toEqual([]);
  await expect(rewards().optIn([account], { referralCode: 'NOBODY' })).rejects.toMatchObject({
    cause: { message: 'Optin failed: 400' },
  });

  const { referees } = await readMember({ code: FRIEND });
  subscriptionId = (await rewards().optIn([account], { referralCode: FRIEND })) ?? expect.fail();
  expect(await readMember({ code: FRIEND })).toMatchObject({ referees: referees + 1 });
  expect(await rewards().getReferralDetails(subscriptionId)).toMatchObject({ referredByCode: FRIEND });
  expect(await rewards().getCandidateSubscriptionId()).toBe(subscriptionId);
  expect(signed.every((text) => new RegExp(`^rewards,${account.address},\\d{10}$`).test(text))).toBe(true);
});

it('refreshes the balance when points have arrived', async () => {
  const { id: seasonId } = (await rewards().getSeasonMetadata()) ?? expect.fail();
  const scope = { seasonId, subscriptionId };
  const before = await rewards().getSeasonStatus(subscriptionId, seasonId);
  expect(before).toMatchObject({ balance: { total: 350 }, tier: { nextTierPointsNeeded: 650 } });
  expect((await rewards().getPointsEvents(scope)).results).toHaveLength(2);

  const onBalance = vi.fn();
  wallet.Engine.controllerMessenger.subscribe('RewardsController:balanceUpdated', onBalance);
  await control.run('rewards', 'addPoints', { points: 700 });
  expect((await rewards().getPointsEvents(scope)).results).toHaveLength(3);
  expect(onBalance).toHaveBeenCalledExactlyOnceWith(scope);
  const { balance, tier } = (await rewards().getSeasonStatus(subscriptionId, seasonId)) ?? expect.fail();
  expect(balance.total).toBe(1_050);
  expect(tier.currentTier?.name).toBe('Anchor');

  for (let count = 0; count < 20; count += 1) await control.run('rewards', 'addPoints', { points: 1 });
  const first = await rewards().getPointsEvents(scope);
  const second = await rewards().getPointsEvents({ ...scope, cursor: first.cursor });
  expect([first.results.length, second.results.length, second.has_more]).toEqual([20, 3, false]);
});

it('claims a reward once, to the smallest unit', async () => {
  const season = (await rewards().getSeasonMetadata('previous')) ?? expect.fail();
  const find = async () =>
    (await rewards().getUnlockedRewards(season.id, subscriptionId)).find(
      ({ seasonRewardId }) => seasonRewardId === 's1-tivra',
    ) ?? expect.fail();
  const recipient = `0x${'42'.repeat(20)}` as const;
  const { amount } = await rewards().getSeasonOneTivraRewardTokens(subscriptionId);
  const { id, claimStatus } = await find();
  expect(claimStatus).toBe('UNCLAIMED');

  const claims = [1, 2].map(() => rewards().claimReward(id, subscriptionId, { data: { recipientAddress: recipient } }));
  const outcomes = await Promise.allSettled(claims);
  expect(outcomes.map(({ status }) => status).sort()).toEqual(['fulfilled', 'rejected']);
  expect((await find()).claimStatus).toBe('CLAIMED');
  const { connectToChain } = await import('local-world');
  const held = await connectToChain({ worldUrl: world.url, chainId: TIVRA_CHAIN_ID }).readContract({
    address: tivraToken.address,
    abi: erc20Abi,
    functionName: 'balanceOf',
    args: [recipient],
  });
  expect(`${held}`).toBe(amount);
});

it('works in spite of a revoked token, and of a clock that is an hour wrong', async () => {
  await control.run('rewards', 'shiftClock', { seconds: 3_600 });
  await control.run('rewards', 'revokeTokens', {});
  const before = signed.length;
  const answers = await Promise.all([
    rewards().getBenefits(subscriptionId, 3),
    rewards().getCampaigns(subscriptionId),
    rewards().getActivePointsBoosts('season-2', subscriptionId),
  ]);
  expect(answers[0].benefits).toHaveLength(3);
  // All three share one sign-in, whose first text had expired.
  expect(signed.length - before).toBe(2);
  await control.run('rewards', 'shiftClock', { seconds: -3_600 });
});

it('has the standing in each campaign that its trades and holdings give', async () => {
  const types = ['ondo-holding', 'perps-trading', 'predict-the-pitch', 'money-account-sweepstakes'];
  const [ondo, perps, pitch, draw] = types.map((type) => `${type}-running`) as [string, string, string, string];
  const onJoined = vi.fn();
  wallet.Engine.controllerMessenger.subscribe('RewardsController:campaignOptedIn', onJoined);
  for (const id of [ondo, perps, pitch, draw]) {
    expect(await rewards().getCampaignParticipantStatus(id, subscriptionId)).toMatchObject({ optedIn: false });
    await rewards().optInToCampaign(id, subscriptionId);
    expect(await rewards().getCampaignParticipantStatus(id, subscriptionId)).toMatchObject({ optedIn: true });
    await rewards().optInToCampaign(id, subscriptionId);
  }
  expect(onJoined).toHaveBeenCalledTimes(4);

  expect(await rewards().getPerpsTradingCampaignLeaderboardPosition(perps, subscriptionId)).toBeNull();
  await control.run('rewards', 'addTrade', { volumeUsd: 30_000, pnlUsd: 90_000 });
  const position = await rewards().getPerpsTradingCampaignLeaderboardPosition(perps, subscriptionId);
  expect(position).toMatchObject({ rank: 1, eligible: true });
  expect((await rewards().getPerpsTradingCampaignLeaderboard(perps)).entries[0]?.pnl).toBe(90_000);

  const { address } = judgedTokens.stock;
  await ethereum.mint({ token: address, to: account.address as `0x${string}`, amount: parseEther('30') });
  expect(await rewards().getOndoCampaignPortfolioPosition(ondo, subscriptionId)).toMatchObject({
    summary: { valueUsd: 7_200, netDepositUsd: 7_200 },
  });
  expect(await rewards().getOndoCampaignLeaderboardPosition(ondo, subscriptionId)).toMatchObject({
    projectedTier: 'MID',
    qualified: false,
  });
  expect((await rewards().getOndoCampaignActivity({ campaignId: ondo, subscriptionId })).results).toHaveLength(1);

  await control.run('rewards', 'addPrediction', { title: 'A goal?', costUsd: 10, valueUsd: 60 });
  expect(await rewards().getPredictThePitchLeaderboardPosition(pitch, subscriptionId)).toMatchObject({
    roi: 5,
    rank: 1,
  });
  expect((await rewards().getPredictThePitchPositions(pitch, subscriptionId))?.openPositions).toHaveLength(1);

  await control.run('rewards', 'setMoneyBalance', { dollars: 250 });
  expect(await rewards().getMoneyAccountSweepstakesStatsMe(draw, subscriptionId)).toMatchObject({ entryCount: 1 });
  expect(await rewards().getMoneyAccountSweepstakesDrawProof(draw)).toBeNull();

  await control.run('rewards', 'endCampaign', { campaign: perps });
  const readOutcome = () => rewards().getPerpsTradingCampaignParticipantOutcome(perps, subscriptionId);
  expect(await readOutcome()).toMatchObject({ status: 'pending' });
});

it('reads everything else that the screens show', async () => {
  const [perps, pitch, draw] = ['perps-trading-ended', 'predict-the-pitch-ended', 'money-account-sweepstakes-ended'];
  await control.run('rewards', 'makeVip', {});
  await control.run('rewards', 'publishDraw', { campaign: draw });
  const caip = `eip155:42161:${account.address}`;
  expect(await rewards().getPerpsDiscountForAccount(caip, 10)).toBe(2_000);
  expect(await rewards().getVipTierForAccount(caip)).toBe(1);
  expect(rewards().state.subscriptions[subscriptionId]?.features?.vip?.enabled).toBe(true);
  expect(await rewards().getVIPDashboard(subscriptionId)).toMatchObject({ tiers: [{ status: 'current' }, {}, {}, {}] });
  expect(await rewards().getVipRefereeDashboard(subscriptionId)).toBeNull();
  expect(await rewards().getVipEquityMultiplier(subscriptionId, '12000')).toMatchObject({ multiplier: 1.25 });
  expect((await rewards().getVipTransactions({ subscriptionId, type: 'PERPS' })).results).toHaveLength(1);
  expect(await rewards().getOndoCampaignLeaderboard('ondo-holding-ended')).toMatchObject({ tiers: { UPPER: {} } });
  expect(await rewards().getOndoCampaignDeposits('ondo-holding-ended')).toHaveProperty('totalUsdDeposited');
  expect(await rewards().getPerpsTradingCampaignVolume(perps!)).toHaveProperty('totalUsdVolume');
  expect((await rewards().getPredictThePitchLeaderboard(pitch!)).entries.length).toBeGreaterThan(50);
  expect((await rewards().getPredictThePitchPrizePool(pitch!)).breakdown).toHaveLength(3);
  expect(await rewards().getMoneyAccountSweepstakesPrizePool(draw!)).toMatchObject({ numberOfWinners: 25 });
  expect((await rewards().getMoneyAccountSweepstakesDrawProof(draw!))?.finalWinners).toHaveLength(25);
  expect(await rewards().getClientVersionRequirements()).toEqual({});
  expect(await rewards().getOffDeviceSubscriptionAccounts(subscriptionId)).toEqual([]);
  expect((await rewards().getFirstPredictOnUs())?.marketIds.length).toBeGreaterThan(0);
  expect(await rewards().validateBonusCode('TIDE2026', subscriptionId)).toBe(true);
  const activityContext = { perpsContext: { type: 'OPEN_POSITION', usdFeeValue: '2', coin: 'ETH' } };
  const estimate = await rewards().estimatePoints({ activityType: 'PERPS', account: caip, activityContext });
  expect(estimate).toEqual({ pointsEstimate: 220, bonusBips: 1_000 });
});

it('lists the accounts of other devices, even if the programme also sends a malformed id', async () => {
  const elsewhere = `eip155:0:0x${'42'.repeat(20)}`;
  const send = globalThis.fetch;
  const fetch = vi
    .spyOn(globalThis, 'fetch')
    .mockImplementation(async (url, init) =>
      String(url).endsWith('/subscriptions/accounts') ? Response.json([elsewhere, 'eip155:0']) : send(url, init),
    );
  onTestFinished(() => fetch.mockRestore());
  rewards().invalidateSubscriptionCache({ subscriptionId });
  expect(await rewards().getOffDeviceSubscriptionAccounts(subscriptionId)).toEqual([elsewhere]);
});

it('shows what a perps trade earns a member and saves in fees, with few requests', async () => {
  const { estimatePerpsPoints, resolvePerpsFee } = await import('~/core/Rewards');
  expect(await resolvePerpsFee()).toEqual({ discountBips: 2_000, source: 'rewards' });
  const trade = { address: account.address, symbol: 'ETH', isClosing: false };
  const estimate = (feeUsd: number) => estimatePerpsPoints({ ...trade, feeUsd });
  expect(await estimate(0)).toBeUndefined();
  expect(await estimate(10)).toEqual({ points: 1_100, bonusBips: 1_000 });
  const asked = (await control.readRequests('rewards')).length;
  expect(await estimate(1.5)).toEqual({ points: 165, bonusBips: 1_000 });
  expect(await control.readRequests('rewards')).toHaveLength(asked);
});

it('gets the reward for the first prediction once, into its own account for predictions', async () => {
  const { address } = await wallet.Engine.context.PredictController.getAccountState();
  const pay = (predictAccountAddress: string, attemptId = 'first') =>
    rewards().payFirstPredictionStake({ attemptId, owner: account, predictAccountAddress, subscriptionId });
  await expect(pay(`0x${'17'.repeat(20)}`)).rejects.toThrow('not the account’s wallet');

  await control.setScenario('rewards', 'answer-lost', { only: 'stake' });
  await expect(pay(address)).rejects.toThrow();
  await control.setScenario('rewards', 'normal');
  const [first, second] = [await pay(address), await pay(address, 'second')];
  expect(first.attemptId).toBe('first');
  expect(second).toEqual(first);
  expect(await wallet.Engine.context.PredictController.getBalance()).toBe(first.amountUsd);
});

it('requests and signs nothing while basic functionality is off, but still forgets the wallet', async () => {
  const { ReduxService } = await import('~/core/redux/ReduxService');
  ReduxService.store.dispatch(toggleBasicFunctionality(false));
  const [asked, count] = [(await control.readRequests('rewards')).length, signed.length];
  await rewards().handleAuthenticationTrigger('test');
  expect(await rewards().getCandidateSubscriptionId()).toBeNull();
  expect(await rewards().getCampaigns(subscriptionId)).toEqual([]);
  await expect(rewards().applyBonusCode('TIDE2026', subscriptionId)).rejects.toThrow('Rewards are not enabled');
  expect([(await control.readRequests('rewards')).length, signed.length]).toEqual([asked, count]);

  expect(await secureStorage.has('rewards-subscription-tokens')).toBe(true);
  await rewards().resetAll();
  const { getRewardsControllerDefaultState } = await import('@nembra/rewards-controller');
  expect(rewards().state).toEqual(getRewardsControllerDefaultState());
  expect(await secureStorage.has('rewards-subscription-tokens')).toBe(false);
  ReduxService.store.dispatch(toggleBasicFunctionality(true));
});

it('finds the subscription again without asking, and deletes all of it after opting out', async () => {
  await rewards().handleAuthenticationTrigger('A fresh install');
  expect(await rewards().getCandidateSubscriptionId()).toBe(subscriptionId);

  await control.setScenario('rewards', 'slow', { only: 'boosts' });
  const late = rewards().getActivePointsBoosts('season-2', subscriptionId);
  late.catch(() => {});
  expect(await rewards().optOut(subscriptionId)).toBe(true);
  await late.catch(() => {});
  await control.setScenario('rewards', 'normal');
  const { activeBoosts, accounts, subscriptions, activeAccount } = rewards().state;
  expect({ activeBoosts, subscriptions }).toEqual({ activeBoosts: {}, subscriptions: {} });
  expect(Object.values(accounts).every(({ subscriptionId: id }) => id === null)).toBe(true);
  expect(activeAccount?.subscriptionId).toBeNull();
  expect(await secureStorage.read('rewards-subscription-tokens')).toBe('{}');
});
