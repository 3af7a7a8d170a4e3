import type { InternalAccount } from '@nembra/primitives';
import {
  createSampleAccount,
  sampleAccount,
  secondSampleAccount,
  stopClock,
  TestRootMessenger,
  type TestRootMessengerOf,
} from '@nembra/test-kit';
import { beforeEach, expect, it, vi } from 'vitest';
import { AccountAlreadyRegisteredError, AuthorizationFailedError, RewardsRefusalError } from './errors';
import { RewardsController } from './RewardsController';
import { REWARDS_DATA_SERVICE_OPERATIONS } from './RewardsDataService';
import type { UnlockedReward, VipFees } from './records';
import { calculateTierStatus } from './seasons';
import { createSubscriptionTokens, type SubscriptionTokens } from './subscriptionTokens';
import type { RewardsControllerMessenger } from './types';

const clock = stopClock();
const hardwareAccount = createSampleAccount({ metadata: { keyring: { type: 'Ledger Hardware' } } });
const idOf = ({ address }: InternalAccount) => `eip155:0:${address}` as const;

let root: TestRootMessengerOf<RewardsControllerMessenger>;
let rewards: RewardsController;
let tokens: SubscriptionTokens;
let stored: Map<string, string>;
let group: InternalAccount[];
let all: InternalAccount[];
/** The subscription of each account. */
let members: Record<string, string>;
const sign = vi.fn(async () => '0x51');
const login = vi.fn();

beforeEach(() => {
  vi.clearAllMocks();
  group = [sampleAccount];
  all = [sampleAccount, secondSampleAccount, hardwareAccount];
  members = { [sampleAccount.address]: 'one' };
  login.mockImplementation(async ({ account }) => ({
    accessToken: 'secret',
    subscription: { id: members[account] ?? expect.fail() },
  }));
  root = new TestRootMessenger();
  root.answer({
    'KeyringController:getState': () => ({ isUnlocked: true, keyrings: [] }),
    'KeyringController:signPersonalMessage': sign,
    'AccountTreeController:getAccountsFromSelectedAccountGroup': () => group,
    'AccountsController:getSelectedMultichainAccount': () => group[0],
    'AccountsController:listMultichainAccounts': () => all,
    'RewardsDataService:login': login,
    'RewardsDataService:getOptInStatus': async ({ addresses }) => ({ ois: addresses.map((one) => one in members) }),
  });
  const secrets = new Map<string, string>();
  stored = secrets;
  tokens = createSubscriptionTokens({
    read: async (key) => secrets.get(key),
    write: async (key, secret) => void secrets.set(key, secret),
    remove: async (key) => void secrets.delete(key),
  });
  const refuse = async () => expect.fail();
  rewards = new RewardsController({
    messenger: root.createChild('RewardsController', {
      actions: [
        ...REWARDS_DATA_SERVICE_OPERATIONS.map((name) => `RewardsDataService:${name}` as const),
        'KeyringController:getState',
        'KeyringController:signPersonalMessage',
        'AccountTreeController:getAccountsFromSelectedAccountGroup',
        'AccountsController:getSelectedMultichainAccount',
        'AccountsController:listMultichainAccounts',
      ],
      events: [
        'KeyringController:unlock',
        'AccountTreeController:selectedAccountGroupChange',
        'AccountsController:accountsRemoved',
        'ConnectivityController:stateChange',
      ],
    }),
    isDisabled: () => false,
    isVipDisabled: () => false,
    isFirstPredictOnUsDisabled: () => false,
    platform: {
      log: () => {},
      reportError: () => {},
      waitForIdle: async () => {},
      signOnMoxel: { solana: refuse, bitcoin: refuse, tron: refuse },
    },
    tokens,
    blockedRegions: ['JP'],
    canChangeEnvUrl: false,
  });
});

/** An answer that the test releases when it wants. */
function hold<Answer>() {
  let give = (_: Answer) => {};
  const answer = new Promise<Answer>((resolve) => {
    give = resolve;
  });
  return { answer, give };
}

it('never shows the account of a group that the user left while it signed in', async () => {
  members[secondSampleAccount.address] = 'two';
  const slow = hold<object>();
  login.mockReturnValueOnce(slow.answer);
  const first = rewards.handleAuthenticationTrigger('unlock');
  await vi.waitFor(() => expect(login).toHaveBeenCalledOnce());
  group = [secondSampleAccount];
  await rewards.handleAuthenticationTrigger('another group');
  slow.give({ accessToken: 'secret', subscription: { id: 'one' } });
  await first;
  expect(rewards.state.activeAccount).toMatchObject({ account: idOf(secondSampleAccount), subscriptionId: 'two' });
});

it("shows the selected group's subscription at once, even if the back end is slow", async () => {
  members[secondSampleAccount.address] = 'two';
  await rewards.handleAuthenticationTrigger('unlock');
  group = [secondSampleAccount];
  await rewards.handleAuthenticationTrigger('another group');
  await tokens.resetAllSubscriptionTokens();
  login.mockReturnValue(new Promise(() => {}));

  group = [sampleAccount];
  void rewards.handleAuthenticationTrigger('the first group');
  expect(rewards.state.activeAccount?.subscriptionId).toBe('one');
  expect(await rewards.getCandidateSubscriptionId()).toBe('one');
});

it('ignores answers that were requested before a reset', async () => {
  await rewards.handleAuthenticationTrigger('unlock');
  const [session, benefits] = [hold<object>(), hold<{ benefits: [] }>()];
  root.answer({ 'RewardsDataService:getBenefits': () => benefits.answer });
  const reading = rewards.getBenefits('one', 3);
  members[secondSampleAccount.address] = 'two';
  group = [secondSampleAccount];
  const refusal = hold<void>();
  login.mockImplementationOnce(() =>
    refusal.answer.then(() => Promise.reject(new RewardsRefusalError('It has left', 404))),
  );
  const refused = rewards.handleAuthenticationTrigger('another group');
  await vi.waitFor(() => expect(login).toHaveBeenCalledTimes(2));
  login.mockReturnValueOnce(session.answer);
  const signingIn = rewards.optIn([sampleAccount]).catch(() => null);
  root.answer({ 'RewardsDataService:mobileOptin': login });
  await clock.advance(0);

  await rewards.resetAll();
  benefits.give({ benefits: [] });
  session.give({ accessToken: 'late secret', subscription: { id: 'one' } });
  refusal.give();
  await Promise.all([reading, signingIn, refused]);
  const { accounts, subscriptions, subscriptionBenefits, activeAccount } = rewards.state;
  expect([accounts, subscriptions, subscriptionBenefits, activeAccount]).toEqual([{}, {}, {}, null]);
  expect([...stored]).toEqual([]);
});

it('returns the newest data, also to an earlier request that is answered later', async () => {
  await rewards.handleAuthenticationTrigger('unlock');
  const answers = [hold<object>(), hold<object>()];
  const ask = vi.fn();
  for (const { answer } of answers) ask.mockReturnValueOnce(answer);
  root.answer({ 'RewardsDataService:getReferralDetails': ask });
  const [earlier, later] = [rewards.getReferralDetails('one'), rewards.getReferralDetails('one')];
  await vi.waitFor(() => expect(ask).toHaveBeenCalledTimes(2));
  answers[1]?.give({ referralCode: 'MINE', totalReferees: 3 });
  await later;
  answers[0]?.give({ referralCode: 'MINE', totalReferees: 2 });
  expect(await earlier).toMatchObject({ totalReferees: 3 });
  expect(await rewards.getReferralDetails('one')).toMatchObject({ totalReferees: 3 });
});

it('announces a new event once, although the balance stays older than the event', async () => {
  const season = { id: 's1', name: 'Season 1', startDate: new Date(0), endDate: new Date(1) };
  const updatedAt = new Date(5_000).toISOString();
  const event = { id: 'swap', type: 'SWAP', timestamp: updatedAt, updatedAt, value: 5, bonusBips: 0 };
  const results = [{ ...event, account: null, description: '' }];
  const read = vi.fn(async () => ({ balance: 5, currentTierId: 'low' }));
  root.answer({
    'RewardsDataService:getDiscoverSeasons': async () => ({ previous: null, current: season, next: null }),
    'RewardsDataService:getSeasonMetadata': async () => ({ ...season, tiers: [], activityTypes: [], waysToEarn: [] }),
    'RewardsDataService:getSeasonStatus': read,
    'RewardsDataService:getPointsEvents': async () => ({ has_more: false, cursor: null, results }),
    'RewardsDataService:getPointsEventsLastUpdated': async () => new Date(updatedAt),
  });
  await rewards.getSeasonMetadata();
  // As the screens do: the balance is read first, then the events.
  const showPoints = async () => {
    await rewards.getSeasonStatus('one', 's1');
    await rewards.getPointsEvents({ seasonId: 's1', subscriptionId: 'one' });
  };
  root.subscribe('RewardsController:balanceUpdated', () => void setTimeout(showPoints, 100));
  await showPoints();
  await clock.advance(1_000);
  expect(read).toHaveBeenCalledTimes(2);

  // A later visit finds out whether the balance has followed.
  await clock.advance(5_000);
  await showPoints();
  await clock.advance(1_000);
  expect(read).toHaveBeenCalledTimes(3);
});

it('reports a claim as successful if it was counted although its answer was lost, and reads the rewards again after every claim', async () => {
  await rewards.handleAuthenticationTrigger('unlock');
  const season = { id: 's1', name: 'Season 1', startDate: new Date(0), endDate: new Date(1) };
  const hat = { id: 'hat', seasonRewardId: 'h', expiresAt: null, claim: null };
  const read = vi.fn(async (): Promise<UnlockedReward[]> => [{ ...hat, claimStatus: 'UNCLAIMED' }]);
  const claim = vi.fn();
  root.answer({
    'RewardsDataService:getDiscoverSeasons': async () => ({ previous: null, current: season, next: null }),
    'RewardsDataService:getSeasonMetadata': async () => ({ ...season, tiers: [], activityTypes: [], waysToEarn: [] }),
    'RewardsDataService:getUnlockedRewards': read,
    'RewardsDataService:claimReward': claim,
  });
  await rewards.getSeasonMetadata();
  await rewards.getUnlockedRewards('s1', 'one');
  const taken = new RewardsRefusalError('This reward has been claimed already', 409);

  // The reward was claimed on another phone, so this claim fails.
  claim.mockRejectedValueOnce(taken);
  await expect(rewards.claimReward('hat', 'one')).rejects.toThrow('already');
  expect(rewards.state.unlockedRewards).toEqual({});

  const lost = new Error('Request timeout after 10000ms');
  claim.mockRejectedValueOnce(lost);
  read.mockRejectedValueOnce(lost);
  await expect(rewards.claimReward('hat', 'one')).rejects.toThrow('timeout');
  // The claim can still arrive after this reading, so the rewards are read again when they are next shown.
  claim.mockRejectedValueOnce(lost);
  await expect(rewards.claimReward('hat', 'one')).rejects.toThrow('timeout');
  expect(rewards.state.unlockedRewards).toEqual({});
  read.mockResolvedValue([{ ...hat, claimStatus: 'CLAIMED' }]);
  claim.mockRejectedValueOnce(taken);
  await expect(rewards.claimReward('hat', 'one', { data: { recipientAddress: '0x2' } })).rejects.toThrow('already');
  claim.mockRejectedValueOnce(taken);
  await rewards.claimReward('hat', 'one');
  claim.mockRejectedValueOnce(lost);
  await rewards.claimReward('hat', 'one');
});

it('shows the referrer after a code was accepted although the answer was lost', async () => {
  await rewards.handleAuthenticationTrigger('unlock');
  const read = vi.fn(async () => ({
    referralCode: 'MINE',
    totalReferees: 0,
    referredByCode: 'HARBOR7',
    vipReferrer: null,
  }));
  const apply = vi.fn().mockRejectedValue(new Error('Request timeout after 10000ms'));
  root.answer({ 'RewardsDataService:getReferralDetails': read, 'RewardsDataService:applyReferralCode': apply });
  await rewards.applyReferralCode('harbor7', 'one');
  await expect(rewards.applyReferralCode('OTHER', 'one')).rejects.toThrow('timeout');

  // A refused code changes nothing, so nothing is read again.
  read.mockClear();
  apply.mockRejectedValue(new RewardsRefusalError('Unknown code', 404));
  await expect(rewards.applyReferralCode('TYPO', 'one')).rejects.toThrow('Unknown');
  await rewards.getReferralDetails('one');
  expect(read).not.toHaveBeenCalled();

  // Offline, neither the answer nor the details arrive. The next attempt is refused because the first one was accepted.
  apply.mockRejectedValueOnce(new Error('Network request failed'));
  read.mockRejectedValueOnce(new Error('Network request failed'));
  await expect(rewards.applyReferralCode('HARBOR7', 'one')).rejects.toThrow('Network');
  apply.mockRejectedValueOnce(new RewardsRefusalError('Already referred', 409));
  await rewards.applyReferralCode('HARBOR7', 'one');
});

it('signs in once for all refused requests, and only for the same subscription', async () => {
  await rewards.handleAuthenticationTrigger('unlock');
  const ask = vi.fn();
  root.answer({ 'RewardsDataService:getCampaigns': ask, 'RewardsDataService:getBenefits': ask });
  for (let count = 0; count < 2; count += 1) ask.mockRejectedValueOnce(new AuthorizationFailedError());
  ask.mockResolvedValue({ benefits: [] });
  await Promise.all([rewards.getBenefits('one', 3), rewards.getCampaigns('one')]);
  expect(login).toHaveBeenCalledTimes(2);

  // The account has joined another subscription meanwhile.
  members[sampleAccount.address] = 'two';
  ask.mockRejectedValueOnce(new AuthorizationFailedError());
  await clock.advance(3_600_000);
  await expect(rewards.getBenefits('one', 3)).rejects.toThrow('Reauth failed for subscription one');
  expect(rewards.state.subscriptions).not.toHaveProperty('one');
  expect((await tokens.getSubscriptionToken('one')).token).toBeUndefined();
});

it('creates no second subscription if the answer to the first was lost', async () => {
  const join = vi.fn().mockRejectedValueOnce(new Error('Request timeout after 10000ms'));
  root.answer({ 'RewardsDataService:mobileOptin': join });
  await expect(rewards.optIn([sampleAccount, secondSampleAccount])).rejects.toThrow('Failed to opt in');
  expect(join).toHaveBeenCalledOnce();

  // The first account had joined after all.
  join.mockRejectedValueOnce(new AccountAlreadyRegisteredError());
  root.answer({ 'RewardsDataService:mobileJoin': async () => ({ accessToken: 'next', subscription: { id: 'one' } }) });
  expect(await rewards.optIn([sampleAccount, secondSampleAccount])).toBe('one');
  expect(rewards.state.accounts[idOf(secondSampleAccount)]?.subscriptionId).toBe('one');
});

it('stays a member when a request is refused while the wallet is locked', async () => {
  await rewards.handleAuthenticationTrigger('unlock');
  root.answer({
    'KeyringController:getState': () => ({ isUnlocked: false, keyrings: [] }),
    'RewardsDataService:getBenefits': async () => Promise.reject(new AuthorizationFailedError()),
  });
  await expect(rewards.getBenefits('one', 3)).rejects.toThrow('Reauth failed');
  expect(rewards.state.activeAccount?.subscriptionId).toBe('one');
});

it('forgets only the subscriptions whose accounts have all left the wallet', async () => {
  await rewards.handleAuthenticationTrigger('unlock');
  members[secondSampleAccount.address] = 'two';
  group = [secondSampleAccount];
  await rewards.handleAuthenticationTrigger('another group');
  all = [sampleAccount, hardwareAccount];
  group = [hardwareAccount];
  root.publishAs('AccountsController:accountsRemoved', [secondSampleAccount.id]);
  await vi.waitFor(async () => expect((await tokens.getSubscriptionToken('two')).token).toBeUndefined());
  expect(Object.keys(rewards.state.accounts)).toEqual([idOf(sampleAccount)]);
  expect(rewards.state.activeAccount).toBeNull();
  expect(await rewards.getCandidateSubscriptionId()).toBe('one');
});

it('does not show the account of a group that the user left while it joined', async () => {
  members = {};
  const session = hold<{ accessToken: string; subscription: { id: string } }>();
  root.answer({ 'RewardsDataService:mobileOptin': () => session.answer });
  const joining = rewards.optIn([sampleAccount]);
  group = [secondSampleAccount];
  await rewards.handleAuthenticationTrigger('another group');
  session.give({ accessToken: 'secret', subscription: { id: 'one' } });
  expect(await joining).toBe('one');
  expect(rewards.state.activeAccount?.account).toBe(idOf(secondSampleAccount));
});

it('finds an account that joins while its status is requested', async () => {
  members = {};
  const status = hold<{ ois: boolean[] }>();
  root.answer({
    'RewardsDataService:getOptInStatus': () => status.answer,
    'RewardsDataService:mobileOptin': async () => ({ accessToken: 'secret', subscription: { id: 'one' } }),
  });
  const asking = rewards.getCandidateSubscriptionId();
  await clock.advance(0);
  await rewards.optIn([sampleAccount]);
  status.give({ ois: [false, false] });
  expect(await asking).toBe('one');
});

it('does not make the user wait twice for a back end that does not answer', async () => {
  members = {};
  const ask = vi.fn(async () => Promise.reject(new Error('Request timeout after 10000ms')));
  root.answer({ 'RewardsDataService:getOptInStatus': ask });
  void rewards.handleAuthenticationTrigger('unlock');
  await expect(rewards.getCandidateSubscriptionId()).rejects.toThrow('does not answer');
  expect(ask).toHaveBeenCalledOnce();
  await expect(rewards.getCandidateSubscriptionId()).rejects.toThrow('timeout');
});

it('never signs with a hardware device', async () => {
  await rewards.handleAuthenticationTrigger('unlock');
  sign.mockClear();
  members[hardwareAccount.address] = 'one';
  group = [hardwareAccount];
  await rewards.handleAuthenticationTrigger('a group of a device');
  expect(rewards.state.activeAccount).toBeNull();
  // The other accounts' subscription stays on the screen, without the device's account.
  expect(await rewards.getCandidateSubscriptionId()).toBe('one');
  expect(await rewards.linkAccountToSubscriptionCandidate(hardwareAccount)).toBe(false);
  await expect(rewards.optIn([hardwareAccount])).rejects.toThrow('Failed to opt in');
  expect(sign).not.toHaveBeenCalled();
});

it('asks again about accounts outside the programme after an hour, and when the network returns', async () => {
  members = {};
  const ask = vi.fn(async ({ addresses }: { addresses: string[] }) => ({
    ois: addresses.map((one) => one in members),
  }));
  root.answer({ 'RewardsDataService:getOptInStatus': ask });
  await rewards.handleAuthenticationTrigger('unlock');
  await clock.advance(59 * 60_000);
  await rewards.handleAuthenticationTrigger('unlock');
  expect(ask).toHaveBeenCalledTimes(1);

  await clock.advance(2 * 60_000);
  ask.mockRejectedValueOnce(new Error('No network'));
  await rewards.handleAuthenticationTrigger('unlock');
  expect([sign.mock.calls.length, ask.mock.calls.length]).toEqual([0, 2]);
  members = { [sampleAccount.address]: 'one' };
  for (const connectivityStatus of ['offline', 'online'] as const) {
    root.publishAs('ConnectivityController:stateChange', { connectivityStatus }, []);
  }
  await vi.waitFor(() => expect(rewards.state.activeAccount?.subscriptionId).toBe('one'));
});

it.each([
  { fee: '4', base: 10, discount: 6_000 },
  { fee: 12, base: 10, discount: 0 },
  { fee: '', base: 10, discount: null },
  { fee: '-1', base: 10, discount: null },
  { fee: '4', base: 0, discount: null },
])('takes $discount off a fee of $base if a member pays "$fee"', async ({ fee, base, discount }) => {
  await rewards.handleAuthenticationTrigger('unlock');
  const fees = { hyperliquid: { builderFeeBips: fee } };
  root.answer({ 'RewardsDataService:getVipFees': async () => ({ vipTier: 1, fees }) });
  const account = `eip155:42161:${sampleAccount.address.toLowerCase()}`;
  expect(await rewards.getPerpsDiscountForAccount(account, base)).toBe(discount);
});

it("does not let each order of a member without a discount wait for the programme's answer", async () => {
  await rewards.handleAuthenticationTrigger('unlock');
  const ask = vi.fn(async (): Promise<VipFees> => ({ vipTier: 0, fees: null }));
  root.answer({ 'RewardsDataService:getVipFees': ask });
  const readDiscount = () => rewards.getPerpsDiscountForAccount(idOf(sampleAccount), 10);
  expect([await readDiscount(), await readDiscount()]).toEqual([0, 0]);
  expect(ask).toHaveBeenCalledOnce();
  ask.mockResolvedValue({ vipTier: 1, fees: { hyperliquid: { builderFeeBips: '4' } } });
  await clock.advance(300_000);
  expect(await readDiscount()).toBe(6_000);
});

it('finds the next tier, whatever their order', () => {
  const [low, high] = [0, 100].map((pointsNeeded) => ({ id: `${pointsNeeded}`, name: 'A', pointsNeeded, rewards: [] }));
  const tiers = [high!, low!];
  expect(calculateTierStatus(tiers, '0', 130)).toEqual({ currentTier: low, nextTier: high, nextTierPointsNeeded: 0 });
  expect(calculateTierStatus(tiers, '100', 130).nextTierPointsNeeded).toBeNull();
  expect(calculateTierStatus(tiers, 'gone', 130).currentTier).toBeNull();
});
