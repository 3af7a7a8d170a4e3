/*
 * Runs the prediction controller inside a started wallet against a local world that plays the
 * venue. The tests share one world and one wallet, started once, so they depend on their order:
 * what one test changes at the venue or in the settings, it puts back for the next. The control
 * handle changes the venue's behaviour and reads the requests it received, and the controller's
 * answers and state are then compared with that.
 */
import { KALSHI_VENUE_ID, marketDataQueries, type NextVenueFeedPage } from '@nembra/predict-controller';
import type { Hex } from '@nembra/primitives';
import { type controlWorld, type LocalWorld, testWallets } from 'local-world';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { toggleBasicFunctionality } from '~/actions/settings';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine } from '~/test/startEngine';

const owner = testWallets.funded.addresses[0].toLowerCase() as Hex;
const stranger = `0x${'17'.repeat(20)}` as const;

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let wallet: RunningWallet;
beforeAll(async () => {
  ({ world, control } = await startAppWorld(137));
  wallet = await startEngine();
  const { accountTreeInitService } = await import('~/core/AccountTreeInitService');
  await accountTreeInitService.initializeAccountTree();
}, 180_000);
afterAll(async () => {
  // The wallet is undefined if the start failed halfway, hence the optional call.
  await wallet?.Engine.destroyEngine();
  await world.stop();
});

const predict = () => wallet.Engine.context.PredictController;

it('recognises an account of the older kind by its money and its history, however its address is written', async () => {
  await control.run('polymarket', 'makeSafeUser', { owner, dollars: '50' });
  expect(await predict().getAccountState()).toMatchObject({ walletType: 'safe' });
  expect(await predict().getBalance()).toBe(50);
  expect((await predict().getActivity()).length).toBeGreaterThan(0);
  // The hex digits become capitals, but the prefix is put back to a small "0x".
  expect(await predict().getPositions({ address: owner.toUpperCase().replace('0X', '0x') as Hex })).toEqual([]);
  // One key means that the spelling in capitals did not add a second entry.
  expect(Object.keys(predict().state.claimablePositions)).toHaveLength(1);
});

it('fails when the venue answers nonsense, and never shows zero', async () => {
  await control.setScenario('polymarket', 'wrong');
  await expect(predict().getBalance({ address: stranger })).rejects.toThrow();
  await expect(predict().getPositions()).rejects.toThrow();
  await control.setScenario('polymarket', 'normal');
  // A failed read must leave no entry at all, because a stored 0 would look like an empty account.
  expect(predict().state.balances[stranger]).toBeUndefined();
});

it('treats a failed check of the region as unknown, and repeats it when the user returns', async () => {
  const { simulatedPhone } = await import('~/platform/simulated-phone');
  // Only the change from background to active counts as a return, so both phases are set in turn.
  const returnToApp = () => {
    simulatedPhone.set({ appPhase: 'background' });
    simulatedPhone.set({ appPhase: 'active' });
  };
  const isUnknown = { eligible: false, isUnknown: true };
  expect(predict().state.eligibility).toEqual(isUnknown);
  await predict().refreshEligibility();
  expect(predict().state.eligibility).toEqual({ eligible: true, country: 'PT' });
  await control.setScenario('polymarket', 'down');
  // The call resolves although the venue is down, and the earlier "eligible" gives way to unknown.
  await predict().refreshEligibility();
  expect(predict().state.eligibility).toEqual(isUnknown);

  await control.setScenario('polymarket', 'normal');
  await control.run('polymarket', 'blockRegion', { isBlocked: true });
  returnToApp();
  // Nothing here calls for a refresh, so the new answer can only come from the return to the app.
  await vi.waitFor(() => expect(predict().state.eligibility).toEqual({ eligible: false, country: 'US' }), 30_000);
  // The venue serves Germany, but the wallet does not.
  await control.run('polymarket', 'blockRegion', { isBlocked: false, country: 'DE' });
  await predict().refreshEligibility();
  expect(predict().state.eligibility).toEqual({ eligible: false, country: 'DE' });
  await control.run('polymarket', 'blockRegion', { isBlocked: false });
});

it('makes no request to the venue while basic functionality is off, and listens again afterwards', async () => {
  const { ReduxService } = await import('~/core/redux/ReduxService');
  const { outcomes } = await predict().getMarket({ marketId: '20001' });
  const tokenId = outcomes[0]!.tokens[0]!.id;
  const onPrice = vi.fn();
  const end = predict().subscribeToMarketPrices([tokenId], onPrice);
  await vi.waitFor(() => expect(onPrice).toHaveBeenCalled(), 30_000);

  ReduxService.store.dispatch(toggleBasicFunctionality(false));
  const countSockets = () => control.run('polymarket', 'countSockets', {});
  // The subscription has not been ended by its owner, yet its socket must close.
  await vi.waitFor(async () => expect(await countSockets()).toMatchObject({ market: 0 }), 30_000);
  // Counted once the sockets are gone, so that the calls below are all that could add a request.
  const asked = (await control.readRequests('polymarket')).length;
  await expect(predict().getMarket({ marketId: '20001' })).rejects.toThrow('switched off');
  await predict().refreshEligibility();
  expect(await control.readRequests('polymarket')).toHaveLength(asked);

  ReduxService.store.dispatch(toggleBasicFunctionality(true));
  await control.run('polymarket', 'setPrice', { market: tokenId, price: 0.6 });
  // The best ask lies one cent above the price that was set, so 0.6 gives 0.61. The same callback
  // receives it without a new subscription.
  await vi.waitFor(() => expect(onPrice.mock.lastCall?.[0]).toMatchObject([{ bestAsk: 0.61 }]), 30_000);
  end();
});

it('serves the feeds of the second venue to screens by their query alone', async () => {
  const { reactQueryService } = await import('~/core/ReactQueryService');
  const { queryKey } = marketDataQueries.getFeed(KALSHI_VENUE_ID, 'sports-football-nfl-games');
  // No query function is passed, so the client must find one by the key.
  const page = await reactQueryService.queryClient.fetchQuery<NextVenueFeedPage>({ queryKey });
  expect(page.events.length).toBeGreaterThan(0);
});

it('keeps nothing of an erased wallet, not even data that was still loading', async () => {
  // Not awaited, so that the reset falls into the middle of the load.
  const isRead = predict().getPositions();
  predict().resetState();
  await isRead;
  expect(predict().state).toMatchObject({ balances: {}, claimablePositions: {} });
});
