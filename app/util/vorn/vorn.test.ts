/*
 * Runs the VORN functions against a local back end and chain instead of mocked answers. A scenario
 * makes that back end refuse, fail or stay silent, and its request log shows what was really sent.
 * One world serves all the tests: after each of them the clock, the scenario and the log are
 * reset, but stored sessions are not. Tests that register therefore use new random wallets, and
 * clear the sessions themselves where a new phone or an erased wallet is needed.
 */
import { getVornUsdtSettlementConfig, type VornWalletSession } from '@nembra/vorn-protocol';
import {
  connectToChain,
  controlWorld,
  type LocalWorld,
  startLocalWorld,
  VORN_CHAIN_ID,
  VORN_ROOT_WALLET,
} from 'local-world';
import { keccak256 } from 'viem';
import { generatePrivateKey, privateKeyToAccount } from 'viem/accounts';
import { afterAll, afterEach, beforeAll, describe, expect, it, vi } from 'vitest';
import { buildSettings } from '~/platform/build-settings';
import { fastStorage } from '~/platform/fast-storage';
import { getOwnContractName } from '~/util/address';
import {
  clearVornSessions,
  createVornSiweNonce,
  fetchVornData,
  getErrorKey,
  getRegisteredVornProfile,
  getStoredVornRegistrationNetwork,
  getVornFailoverRpcUrls,
  getVornInviterPolicy,
  getVornMarketPriceCandles,
  getVornMarketPriceHistory,
  getVornPublicConfig,
  getVornReferralProfile,
  hasStoredVornSession,
  isVornRegistered,
  recogniseVornWallet,
  refreshVornWalletSession,
  registerVornWallet,
  signInVornWalletAgain,
  toVornWalletNetwork,
  verifyVornSiwe,
  withRestoredVornSession,
  withVornReadTimeout,
} from '.';

let world: LocalWorld;
const play = (scenario: string) => controlWorld(world.url).setScenario('vorn', scenario);
/**
 * Sees only the requests since the last reset, which includes those made by the test's own
 * preparation.
 */
const requestsTo = async (end: string) =>
  (await controlWorld(world.url).readRequests('vorn')).filter(({ path }) => path?.endsWith(end));

beforeAll(async () => {
  world = await startLocalWorld({});
  // The address is known only once the world runs, so the settings object is changed in place
  // before the first request.
  Object.assign(buildSettings, { vornUrl: `${world.url}/vorn` });
  // The local chain starts with the first request.
  await getVornPublicConfig({ timeoutMs: 60_000 });
});
afterAll(() => world.stop());
afterEach(async () => {
  // Real timers come back first, because one test fakes all of them and the requests below could
  // otherwise wait for a timer that never fires.
  vi.useRealTimers();
  await play('normal');
  await controlWorld(world.url).forgetRequests('vorn');
});

async function newUser() {
  const account = privateKeyToAccount(generatePrivateKey());
  // A spy around a real signature: the back end can verify the result, and a test can tell whether
  // the wallet was asked to sign at all.
  const signMessage = vi.fn((message: string) => account.signMessage({ message }));
  return { wallet: account.address, signMessage, policy: await getVornInviterPolicy() };
}

describe('a registration', () => {
  it('binds a wallet below its inviter, who may be any member', async () => {
    const [first, second] = [await newUser(), await newUser()];
    // The spaces and the lower case are deliberate: an inviter is accepted in this form as well.
    await registerVornWallet({ ...first, inviter: ` ${VORN_ROOT_WALLET.toLowerCase()} ` });
    const session = await registerVornWallet({ ...second, inviter: first.wallet });
    // The first wallet sits directly below the root at depth 1, so the second has depth 2. The
    // lookup uses lower case, but the inviter comes back in its original spelling.
    expect(await getRegisteredVornProfile(second.wallet.toLowerCase())).toMatchObject({
      inviterWallet: first.wallet,
      depth: 2,
      bound: true,
    });
    // Joins every stored value, so the refresh token would be found under whichever key it had
    // been written.
    expect(
      fastStorage
        .keys()
        .map((key) => fastStorage.get(key))
        .join(),
    ).not.toContain(session.refreshToken);
  });

  it('does not need an inviter, unless the programme requires one', async () => {
    const user = await newUser();
    await registerVornWallet({ ...user, inviter: '  ' });
    // A blank inviter is treated as none, so the request carries no inviter field at all.
    expect((await requestsTo('/nonce'))[0]?.body).toEqual({ wallet: user.wallet, chainId: VORN_CHAIN_ID });
    const profile = await getRegisteredVornProfile(user.wallet);
    expect(isVornRegistered(profile, user.policy)).toBe(true);
    // The profile stays the same and only the policy changes: a member without an inviter no
    // longer counts as registered once one is required.
    await play('required');
    expect(isVornRegistered(profile, await getVornInviterPolicy())).toBe(false);
  });

  it.each([
    ['required', undefined, 'choose_password.inviter_wallet_required_help'],
    ['normal', `0x${'7'.repeat(40)}`, 'vorn_registration.inviter_unavailable'],
    ['refusing', VORN_ROOT_WALLET, 'vorn_registration.inviter_unavailable'],
    ['wrong', VORN_ROOT_WALLET, 'choose_password.vorn_registration_failed'],
    ['down', VORN_ROOT_WALLET, 'choose_password.vorn_registration_failed'],
  ])('with a %s back end and the inviter %s says why it failed, and stores nothing', async (scenario, inviter, key) => {
    const user = await newUser();
    // The user's policy was read before this switch, so the registration meets a back end that may
    // behave differently from what the policy says.
    await play(scenario);
    // The handler turns the error into its translation key. If the registration succeeded by
    // mistake, the session would be compared with the key and the test would fail.
    expect(await registerVornWallet({ ...user, inviter }).catch(getErrorKey)).toBe(key);
    expect(await getRegisteredVornProfile(user.wallet)).toBeUndefined();
  });

  it('stores no session for a wallet that is erased during its sign-in', async () => {
    const user = await newUser();
    // Erases the sessions while the signature is being requested, which is after the nonce was
    // fetched and before a session can exist. The sign-in must notice this and not store its
    // result afterwards.
    const signMessage = (message: string) => clearVornSessions().then(() => user.signMessage(message));
    await expect(registerVornWallet({ ...user, signMessage })).rejects.toThrow('erased');
    expect(await getRegisteredVornProfile(user.wallet)).toBeUndefined();
  });

  it('refuses a wallet as its own inviter before any request', async () => {
    const user = await newUser();
    // Lower case shows that the comparison with the own address ignores the spelling.
    const attempt = registerVornWallet({ ...user, inviter: user.wallet.toLowerCase() });
    await expect(attempt).rejects.toMatchObject({ errorCode: 'REFERRAL_SELF_INVITE', status: 422 });
    // The error has a status like an answer of the back end, so only the empty log proves that the
    // check is local.
    expect(await requestsTo('/nonce')).toEqual([]);
  });

  it('signs only a valid sign-in message of the back end', async () => {
    const user = await newUser();
    await play('hostile');
    await expect(registerVornWallet(user)).rejects.toThrow('Invalid VORN SIWE message');
    // The error alone would not show whether the message had been signed before it was refused,
    // hence the check of the spy.
    expect(user.signMessage).not.toHaveBeenCalled();
  });

  it("is rejected with another key's signature, and with a used nonce", async () => {
    const [{ wallet, signMessage }, thief] = [await newUser(), await newUser()];
    const nonce = await createVornSiweNonce(wallet, undefined, VORN_CHAIN_ID);
    // The order matters: the thief's signature uses up the nonce, so the owner's correct signature
    // is then refused as well.
    for (const sign of [thief.signMessage, signMessage]) {
      const attempt = verifyVornSiwe(nonce, await sign(nonce.message), wallet, VORN_CHAIN_ID);
      await expect(attempt).rejects.toMatchObject({ status: 401 });
    }
  });

  it('recognises a bound wallet on a new phone without its inviter, and no other wallet', async () => {
    await play('required');
    const [user, other] = [await newUser(), await newUser()];
    expect(await recogniseVornWallet(user)).toBe(false);
    for (const member of [user, other]) await registerVornWallet({ ...member, inviter: VORN_ROOT_WALLET });
    // Stands for the new phone: the back end still knows both bindings, but nothing is stored
    // locally.
    await clearVornSessions();

    // Naming another inviter than the bound one must fail and leave no profile, while recognition
    // without an inviter finds the true one.
    await expect(registerVornWallet({ ...user, inviter: other.wallet })).rejects.toThrow('does not match');
    expect(await getRegisteredVornProfile(user.wallet)).toBeUndefined();
    expect(await recogniseVornWallet(user)).toBe(true);
    expect(await getRegisteredVornProfile(user.wallet)).toMatchObject({ inviterWallet: VORN_ROOT_WALLET });
  });

  it("does not look for a wallet's binding if that would bind it to the root", async () => {
    await play('default-root');
    const user = await newUser();
    // The answer is false without asking for a signature, because completing a sign-in here would
    // itself create the binding.
    expect(await recogniseVornWallet(user)).toBe(false);
    expect(user.signMessage).not.toHaveBeenCalled();
  });

  // The texts fail in different ways: a chain id of zero, a blank profile, JSON that is not an
  // object, and broken JSON.
  it.each(['{"chainId":0,"networkProfile":"op"}', '{"chainId":10,"networkProfile":" "}', 'null', '{'])(
    'reads the stored network %s as none',
    async (text) => {
      fastStorage.set(`VORN_REGISTRATION_NETWORK_V1:${world.url}/vorn`, text);
      expect(await getStoredVornRegistrationNetwork()).toBeUndefined();
    },
  );
});

describe('a stored session', () => {
  // Takes only the wallet from its argument and lets the stored session supply the tokens, so a
  // bare wallet is enough.
  const readProfile = ({ wallet }: VornWalletSession) =>
    withRestoredVornSession(wallet, VORN_CHAIN_ID, (session) => getVornReferralProfile(session));

  it('is renewed once for all the reads that find it expired', async () => {
    const session = await registerVornWallet(await newUser());
    // Fakes only the date, so real requests and timers keep running. `expiresIn` is in seconds and
    // the clock in milliseconds, hence the factor 1000.
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + session.expiresIn * 1000 });
    await Promise.all([readProfile(session), readProfile(session), readProfile(session)]);
    await readProfile(session);
    // Three parallel reads share one renewal and the fourth uses its result. The old session can
    // no longer be refreshed afterwards, so separate renewals would have failed.
    expect(await requestsTo('/refresh')).toHaveLength(1);
    await expect(refreshVornWalletSession(session)).rejects.toMatchObject({ status: 401 });
  });

  it('tries once more after a 401, but only once', async () => {
    const { wallet } = await registerVornWallet(await newUser());
    // The outdated token is put in on purpose, so each try gets a 401. The two different tokens
    // received show that the session was renewed in between.
    const operation = vi.fn((session: VornWalletSession) => getVornReferralProfile({ ...session, accessToken: 'old' }));
    await expect(withRestoredVornSession(wallet, VORN_CHAIN_ID, operation)).rejects.toMatchObject({ status: 401 });
    expect(new Set(operation.mock.calls.map(([{ accessToken }]) => accessToken)).size).toBe(2);
    expect(operation).toHaveBeenCalledTimes(2);
  });

  it('is kept when the back end fails, and ends when the back end rejects it', async () => {
    const session = await registerVornWallet(await newUser());
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + session.expiresIn * 1000 });
    await play('failing');
    await expect(readProfile(session)).rejects.toMatchObject({ status: 503 });
    // A 503 says nothing about the session itself, so it must survive; only the 401 further down
    // removes it.
    expect(await getRegisteredVornProfile(session.wallet)).toBeDefined();
    await play('unauthorized');
    await expect(readProfile(session)).rejects.toMatchObject({ status: 401 });
    expect(await hasStoredVornSession(session.wallet, VORN_CHAIN_ID)).toBe(false);
  });

  it('that has ended is replaced with one signature, without the inviter', async () => {
    const user = await newUser();
    await registerVornWallet({ ...user, inviter: VORN_ROOT_WALLET });
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 86_400_000 });
    await play('unauthorized');
    await expect(readProfile({ wallet: user.wallet } as VornWalletSession)).rejects.toMatchObject({ status: 401 });
    // The profile outlives the session, so the wallet still counts as a member and only has to
    // sign in again.
    expect(await getRegisteredVornProfile(user.wallet)).toMatchObject({ inviterWallet: VORN_ROOT_WALLET });
    // An inviter is now required, yet none is passed: the existing binding must be enough.
    await play('required');
    vi.useRealTimers();
    await signInVornWalletAgain(user);
    expect(await hasStoredVornSession(user.wallet, VORN_CHAIN_ID)).toBe(true);
  });
});

it('receives contracts that exist on the VORN chain, and has RPC URLs of that chain', async () => {
  const config = await getVornPublicConfig();
  const chain = connectToChain({ worldUrl: world.url, chainId: config.chainId });
  // Missing code is hashed as '0x', so it shows up as a wrong hash.
  expect(keccak256((await chain.getCode({ address: config.vornToken })) ?? '0x')).toBe(config.vornCodeHash);
  expect(getVornUsdtSettlementConfig(config)?.codeHash).not.toBe(config.vornCodeHash);
  expect(toVornWalletNetwork(config).chainId).toBe('0xa');
  // The phone stores the contracts, so their names are known after a restart too.
  expect(getOwnContractName(config.stakingAddress ?? '', '0xa', undefined)).toBe('VORN staking');

  const [direct, relay = '', ...others] = getVornFailoverRpcUrls({ chainId: 10 });
  // The URL already in use is left out of the alternatives, and the order of the others is kept.
  expect(getVornFailoverRpcUrls({ chainId: 10, rpcUrl: direct })).toEqual([relay, ...others]);
  expect(getVornFailoverRpcUrls({ chainId: 1 })).toEqual([]);
  const body = JSON.stringify({ jsonrpc: '2.0', id: 1, method: 'eth_chainId', params: [] });
  expect(await (await fetch(relay, { method: 'POST', body })).json()).toMatchObject({ result: '0xa' });
});

it('reads prices by the day', async () => {
  const [history, candles] = [await getVornMarketPriceHistory('VORN', 30), await getVornMarketPriceCandles('VORN', 30)];
  expect(history).toHaveLength(30);
  expect(candles.map(({ close }) => close)).toEqual(history.map(({ priceUsd }) => priceUsd));
  // A symbol with path parts must end as not found and must not reach the configuration route.
  await expect(getVornMarketPriceHistory('../config', 30)).rejects.toMatchObject({
    status: 404,
    errorCode: 'NOT_FOUND',
  });
});

it('times out if the back end does not respond, and leaves no timer behind if it does', async () => {
  await play('silent');
  await expect(fetchVornData('/api/v1/public/config', {}, { timeoutMs: 20 })).rejects.toThrow('VORN request timed out');
  await expect(withVornReadTimeout(() => new Promise(() => undefined), 20)).rejects.toThrow('VORN read timed out');
  vi.useFakeTimers();
  expect(await withVornReadTimeout(async () => 7)).toBe(7);
  // Faked timers can be counted: none may remain after an immediate answer, so the timeout has
  // been cleared.
  expect(vi.getTimerCount()).toBe(0);
});
