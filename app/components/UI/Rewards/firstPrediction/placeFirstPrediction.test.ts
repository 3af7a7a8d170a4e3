/*
 * Tests placeFirstPrediction against a running engine and a local world, without any interface.
 * Three visits share one account: the first pays and loses the answer, the second finds the stake
 * already paid, and the third is told of a payment that never arrived. Finally the first visit
 * resumes and spends the stake, which shows that the right to spend it is tied to the attempt id.
 */
import { controlWorld, type LocalWorld } from 'local-world';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine } from '~/test/startEngine';
import type { FirstPredictionVisit } from './placeFirstPrediction';

let world: LocalWorld;
let wallet: RunningWallet;
// The world starts before the engine that talks to it. App modules are imported dynamically, here
// and in the test, so that they load only after this setup; the static import above is a type and
// loads nothing.
beforeAll(async () => {
  ({ world } = await startAppWorld(137));
  wallet = await startEngine();
  const { accountTreeInitService } = await import('~/core/AccountTreeInitService');
  await accountTreeInitService.initializeAccountTree();
}, 180_000);
// The engine is destroyed while its world still answers. The optional call covers a setup that
// failed before wallet was assigned.
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await world.stop();
});

it('spends the stake in the visit that it was paid for, and in no later one', async () => {
  const { AccountsController, PredictController, RewardsController } = wallet.Engine.context;
  const { EngineService } = await import('~/core/EngineService');
  const { ReduxService } = await import('~/core/redux/ReduxService');
  const { placeFirstPrediction } = await import('./placeFirstPrediction');
  const control = controlWorld(world.url);
  await RewardsController.optIn([AccountsController.getSelectedAccount()]);
  EngineService.flushState();
  const { marketIds, amountUsd } = (await RewardsController.getFirstPredictOnUs()) ?? expect.fail();
  const market = await PredictController.getMarket({ marketId: marketIds[0]! });
  const outcome = market.outcomes[0]!;
  const { store } = ReduxService;
  // The attempts differ only in their visit, so different results cannot come from the market, the
  // outcome or the amount.
  const place = (visit: FirstPredictionVisit) =>
    placeFirstPrediction(store, visit, { amountUsd, market, outcome, outcomeToken: outcome.tokens[0]! });
  const readStatus = () => store.getState().rewards.firstPredictionOnUsInteraction.orderStatus;

  const [first, later, lying] = ['first', 'later', 'lying'].map((attemptId): FirstPredictionVisit => ({ attemptId }));

  // The payment is made, but its answer is lost.
  await control.setScenario('rewards', 'answer-lost', { only: 'stake' });
  await expect(place(first!)).rejects.toThrow();
  // A null status after the lost answer means that the order is still open, which lets the same
  // visit try again at the end.
  expect(readStatus()).toBeNull();
  await control.setScenario('rewards', 'normal');

  // Another attempt id must not use the payment of the first one, and its status becomes final.
  await expect(place(later!)).rejects.toThrow('paid before');
  expect(readStatus()).toBe('failed');
  // A balance equal to the stake shows that the payment did arrive and that neither attempt has
  // spent it. It is polled because the money may show up after the calls have returned.
  await expect.poll(() => PredictController.getBalance()).toBe(amountUsd);

  // The account contains the member's own money, which would be spent if the payment were only claimed.
  const told = { attemptId: 'lying', amountUsd, transactionHash: `0x${'17'.repeat(32)}` as const };
  // Only the next payment call is replaced. The last attempt of the first visit reaches the real
  // method again.
  vi.spyOn(RewardsController, 'payFirstPredictionStake').mockResolvedValueOnce(told);
  await expect(place(lying!)).rejects.toThrow('has not arrived');
  expect(await PredictController.getPositions({})).toEqual([]);

  // The first visit still succeeds after the other two were refused, and it replaces the failed
  // status. One position and less than 1 left over show that the stake was spent once.
  await place(first!);
  expect(readStatus()).toBe('executed');
  expect(await PredictController.getPositions({})).toHaveLength(1);
  expect(await PredictController.getBalance()).toBeLessThan(1);
});
