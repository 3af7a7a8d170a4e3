/*
 * Runs private claims end to end against a local chain and back end, cutting requests, restarting
 * the app and ending claims from outside to show that one claim costs at most one fee. The chain
 * is started once, so the tests compare balances before and after instead of absolute amounts.
 * `open` puts the service of the phone just started into the shared `claims`, and must run again
 * after a restart, since the old object belongs to the ended run. The service reports failures in
 * `claims.state.error` instead of rejecting, so the tests check the state after awaiting an
 * action.
 */
import { learnTimeFrom } from '@nembra/controller-host';
import { areAddressesEqual } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import {
  type connectToChain,
  controlWorld,
  type LocalWorld,
  testWallets,
  VORN_CHAIN_ID,
  vornPlaces,
  vornTokens,
} from 'local-world';
import { erc20Abi, parseEther, parseUnits } from 'viem';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import { awaitMoment } from '~/test/awaitMoment';
import { startAppWorld } from '~/test/startAppWorld';
import { answerInTurn, doBeforeSending, restartVornPhone, startVornPhone, stopVornPhone } from '~/test/startVornPhone';
import type { VornPrivateClaims } from './VornPrivateClaims';

const [wallet] = testWallets.funded.addresses;
const whole = (amount: string) => parseUnits(amount, 18);
const FEE = parseEther('0.0002');

let world: LocalWorld;
let chain: ReturnType<typeof connectToChain>;
let claims: VornPrivateClaims;
/**
 * Taken before a test mocks `fetch`, so that the mock in `cutOff` can pass requests on without
 * calling itself.
 */
const send = globalThis.fetch;
const control = () => controlWorld(world.url);
/**
 * The fee is measured at the collector and not at the wallet, whose own balance also falls by the
 * gas.
 */
const holds = async () => ({
  vorn: await chain.readContract({
    address: vornTokens.vorn.address,
    abi: erc20Abi,
    functionName: 'balanceOf',
    args: [wallet],
  }),
  fees: await chain.getBalance({ address: vornPlaces.collector }),
});
const open = async (config: Parameters<typeof import('.')['getVornPrivateClaims']>[0]) => {
  claims = (await import('.')).getVornPrivateClaims(config, wallet);
  await claims.load();
};

beforeAll(async () => {
  ({
    world,
    chains: [chain],
  } = await startAppWorld(VORN_CHAIN_ID));
  // Paying is refused unless the balance is strictly greater than the fee, and gas comes on top.
  await chain.setBalance({ address: wallet, value: parseEther('1') });
  await control().run('vorn', 'recordPurchase', { wallet, usdt: '100000' });
});
beforeEach(async () => {
  for (const method of ['log', 'error', 'warn'] as const) vi.spyOn(console, method).mockReturnValue();
  // Set before each test, because one of them switches to another scenario.
  await control().setScenario('vorn', 'private-points');
  await control().run('vorn', 'settleDay', {});
  await open(await startVornPhone(testWallets.funded));
});
afterEach(async () => {
  // If a test fails while blocks are manual, the later ones would otherwise wait for blocks that
  // are not mined.
  await control().setBlocks({ chainId: VORN_CHAIN_ID, blocks: 'instant' });
  vi.restoreAllMocks();
  await stopVornPhone();
});
afterAll(() => world.stop());

/** Simulates a request whose sender is killed before or after it takes effect, and never gets the answer. */
function cutOff(request: RegExp, when: 'before' | 'after'): Promise<void> {
  // Resolves at the moment of the cut. With 'before' the request does not reach its target; with
  // 'after' it has been answered, but the sender does not learn that.
  return new Promise((resolve) => {
    vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
      // Method, address and body are joined into one text, so a pattern can match a path such as
      // the fee's as well as an RPC method that appears only in the body.
      if (!request.test(`${init?.method} ${url} ${init?.body}`)) return send(url, init);
      if (when === 'after') await send(url, init);
      resolve();
      // A promise that does not settle stops the caller at this point. A rejection would instead
      // run its error handling, which a killed app cannot do.
      return new Promise(() => undefined);
    });
  });
}

it.each([
  ['before the terms are asked for', /claims.quote/, 'before'],
  ['after the terms were made', /claims.quote/, 'after'],
  ['after they were signed', /claims.+signature/, 'after'],
  ['right after the fee was sent', /eth_sendRawTransaction/, 'after'],
  ['before the fee is booked', /claims.+fee/, 'before'],
  ['after the fee was booked', /claims.+fee/, 'after'],
] as const)('killed %s, pays one fee and brings the VORN once', async (_when, request, when) => {
  const before = await holds();
  answerInTurn(['yes']);
  const isCut = cutOff(request, when);
  // Not awaited, because it hangs at the cut. If the quote is cut, `confirm` is not even begun.
  const claiming = claims.quote(String(whole('10'))).then(() => claims.confirm());
  await awaitMoment(isCut, claiming, () => claims.state.error);
  // The fee's record was on disk when the app ended.
  await vi.waitFor(() => expect(claims.state.action).toBeDefined());
  // The network must work again before the restart, since loading sends the quote request that
  // some rows cut.
  vi.mocked(globalThis.fetch).mockRestore();

  // The request's id was stored before the terms were asked for, so loading repeats the request
  // under the same id and takes up that claim instead of beginning a second one.
  await open(await restartVornPhone(testWallets.funded));
  answerInTurn(['yes']);
  const isDone = async () => {
    // Once the fee is sent, loading is enough to bring the claim to its end. Before that,
    // confirming signs or pays whatever is still open.
    if (!claims.state.claim || !claims.state.isFeeSent) await claims.confirm();
    await claims.load();
    expect(claims.state.claim?.status).toBe('COMPLETED');
  };
  await vi.waitFor(isDone, { timeout: 40_000, interval: 500 });
  const after = await holds();
  // Ten points bring 20 VORN in this scenario. A second payout would make it 40, and a second fee
  // would double the collector's gain to 0.0004.
  expect(after.vorn - before.vorn).toBe(whole('20'));
  expect(after.fees - before.fees).toBe(FEE);
});

it('signs and pays nothing for terms that the programme has not committed to', async () => {
  await control().setScenario('vorn', 'changed-claim');
  answerInTurn(['yes']);
  const before = await holds();
  const sign = vi.spyOn(EngineHolder.context.KeyringController, 'signTypedMessage');
  await claims.quote(String(whole('10')));
  expect(claims.state).toMatchObject({ claim: undefined, error: { errorCode: 'PRIVATE_CLAIM_CHANGED' } });
  // The failed digest check has removed the stored record and the claim, so confirming stops
  // before it reaches the signature.
  await claims.confirm();
  expect(sign).not.toHaveBeenCalled();
  expect(await holds()).toEqual(before);
});

it('releases the points when the fee was refused and the claim is cancelled', async () => {
  // The one answer goes to the fee, not to the signature: the claim is SIGNED afterwards although
  // the answer was no.
  answerInTurn(['no']);
  const { getVornPrivatePointsAccount } = await import('~/util/vorn/earning');
  const { withRestoredVornSession } = await import('~/util/vorn');
  const { config } = claims.context;
  // Asks the back end for the points, so the check does not depend on what `claims` shows.
  const readPoints = () =>
    withRestoredVornSession(wallet, config.chainId, (session) => getVornPrivatePointsAccount(config, session));
  await claims.quote(String(whole('5')));
  await claims.confirm();
  expect(claims.state).toMatchObject({ error: undefined, claim: { status: 'SIGNED' }, isFeeSent: false });
  expect((await readPoints()).heldUWad).toBe(String(whole('5')));
  // Possible because the refused fee was taken out of the record; with a fee still pending,
  // cancelling would fail.
  await claims.cancel();
  expect(claims.state.claim).toBeUndefined();
  expect((await readPoints()).heldUWad).toBe('0');
});

const isCollector = ({ txParams }: TransactionMeta) => areAddressesEqual(txParams.to, vornPlaces.collector);
/**
 * The newest one counts, because the second round of the loop below pays again after the first fee
 * was cancelled.
 */
const findFee = () => EngineHolder.context.TransactionController.state.transactions.findLast(isCollector);

it('follows a fee that is cancelled, and one that is sped up, after a restart', async () => {
  const before = await holds();
  await claims.quote(String(whole('10')));
  for (const replace of ['stopTransaction', 'speedUpTransaction'] as const) {
    // Without new blocks the fee stays pending, which is what makes it replaceable.
    await control().setBlocks({ chainId: VORN_CHAIN_ID, blocks: 'manual' });
    answerInTurn(['yes']);
    claims.confirm();
    await vi.waitFor(() => expect(claims.state.isFeeSent).toBe(true), 30_000);
    // The new run knows the fee only from the stored transaction id, and has to follow its
    // replacement from there.
    await open(await restartVornPhone(testWallets.funded));
    await EngineHolder.context.TransactionController[replace](findFee()?.id ?? '');
    await claims.load();
    // The replacement is not mined yet, so its hash is not reported and the claim stays SIGNED.
    expect(claims.state).toMatchObject({ isFeeSent: true, claim: { status: 'SIGNED' } });
    await control().setBlocks({ chainId: VORN_CHAIN_ID, blocks: 'instant' });
    const isOver = async () => {
      await claims.load();
      // A cancelled fee is removed from the record and the claim can be paid again, which the
      // second round does. A fee that was sped up is reported with its new hash and completes the
      // claim.
      expect(claims.state).toMatchObject(
        replace === 'stopTransaction' ? { isFeeSent: false } : { claim: { status: 'COMPLETED' } },
      );
    };
    await vi.waitFor(isOver, { timeout: 40_000, interval: 500 });
  }
  const after = await holds();
  expect(after.vorn - before.vorn).toBe(whole('20'));
  expect(after.fees - before.fees).toBe(FEE);
});

it('pays no fee for a claim that has expired or ended elsewhere, and allows another one', async () => {
  const before = await holds();
  answerInTurn(['no']);
  await claims.quote(String(whole('5')));
  await claims.confirm();
  const { claim, config } = { claim: claims.state.claim ?? expect.fail(), config: claims.context.config };

  answerInTurn(['yes']);
  const forgetTime = learnTimeFrom({ backEnds: [], steadyNow: () => 0 });
  // The clock stands exactly at the expiry, which already counts as expired. The check comes
  // before the fee is created, so the waiting 'yes' is not used.
  const now = vi.spyOn(Date, 'now').mockReturnValue(Date.parse(claim.expiresAt));
  await claims.confirm();
  now.mockRestore();
  forgetTime();
  expect(claims.state.error).toMatchObject({ errorCode: 'QUOTE_EXPIRED' });

  const { cancelPrivateClaim } = await import('~/util/vorn/earning');
  // Goes past `claims`, whose state and stored record still hold the signed claim. The next
  // `confirm` reads the claim anew and finds it cancelled.
  await cancelPrivateClaim(config, { wallet, chainId: config.chainId }, claim);
  await claims.confirm();
  expect(claims.state).toMatchObject({ claim: { status: 'CANCELLED' }, isFeeSent: false });
  expect(await holds()).toEqual(before);
  await claims.forget();
  expect(claims.state.claim).toBeUndefined();
});

it.each([
  { when: 'on its confirmation', isPaid: false },
  { when: 'while the fee leaves', isPaid: true },
])('is not blocked forever by a claim that is cancelled elsewhere $when', async ({ isPaid }) => {
  const before = await holds();
  const { cancelPrivateClaim } = await import('~/util/vorn/earning');
  const cancelElsewhere = () => {
    const { claim, config } = { claim: claims.state.claim ?? expect.fail(), config: claims.context.config };
    return cancelPrivateClaim(config, { wallet, chainId: config.chainId }, claim);
  };
  // Leaves the fee waiting for approval, so `confirm` cannot be awaited here.
  answerInTurn(['later']);
  await claims.quote(String(whole('5')));
  claims.confirm();
  await vi.waitFor(() => expect(findFee()).toBeDefined(), 30_000);
  // If the claim is cancelled before the approval, the last look before sending finds it ended and
  // no fee leaves. If it is cancelled just before sending, the fee is paid for a claim that no
  // longer accepts it.
  if (isPaid) doBeforeSending(cancelElsewhere);
  else await cancelElsewhere();
  answerInTurn(['yes']);
  if (!isPaid) {
    await vi.waitFor(() => expect(claims.state).toMatchObject({ error: { code: 'ended' }, isFeeSent: false }), 30_000);
    expect(await holds()).toEqual(before);
    await claims.load();
    await claims.forget();
    expect(claims.state.claim).toBeUndefined();
    return;
  }
  await vi.waitFor(() => expect(claims.state).toMatchObject({ action: undefined, isFeeRefused: true }), 30_000);
  await claims.load();
  // Forgetting is allowed because the refused fee is mined; a pending one would have to be kept in
  // view.
  await claims.forget();
  expect(claims.state).toMatchObject({ claim: undefined, isFeeRefused: false });
  await claims.quote(String(whole('5')));
  expect(claims.state.claim).toMatchObject({ status: 'QUOTED' });
  await claims.cancel();
});

it('runs a pressed action once, even while the claim is being loaded', async () => {
  const before = await holds();
  await claims.quote(String(whole('5')));
  // Two approvals are ready, so a second fee would go through and show up in the balances.
  answerInTurn(['yes', 'yes']);
  const looking = claims.load();
  // The first `confirm` claims the action and waits for the refresh; the second finds the action
  // taken and returns at once.
  await Promise.all([claims.confirm(), claims.confirm(), looking]);
  expect(claims.state).toMatchObject({ isFeeSent: true, action: undefined });
  await vi.waitFor(() => claims.load().then(() => expect(claims.state.claim?.status).toBe('COMPLETED')), 30_000);
  const after = await holds();
  expect([after.vorn - before.vorn, after.fees - before.fees]).toEqual([whole('10'), FEE]);
});

it('drops a claim of a period that is over', async () => {
  await claims.quote(String(whole('5')));
  const { config } = claims.context;
  // When no record is found for the configured period, loading clears a shown claim whose epoch
  // differs from it.
  claims.updateConfig({ ...config, pointsEpoch: 'another' });
  await claims.load();
  expect(claims.state.claim).toBeUndefined();
  claims.updateConfig(config);
});
