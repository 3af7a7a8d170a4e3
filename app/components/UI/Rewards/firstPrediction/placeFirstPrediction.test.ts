import { controlWorld, type LocalWorld } from 'local-world';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine } from '~/test/startEngine';

let world: LocalWorld;
let wallet: RunningWallet;
beforeAll(async () => {
  ({ world } = await startAppWorld(137));
  wallet = await startEngine();
  const { accountTreeInitService } = await import('~/core/AccountTreeInitService');
  await accountTreeInitService.initializeAccountTree();
}, 180_000);
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await world.stop();
}, 60_000);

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
  const place = (visit: string) =>
    placeFirstPrediction(store, visit, { amountUsd, market, outcome, outcomeToken: outcome.tokens[0]! });
  const readStatus = () => store.getState().rewards.firstPredictionOnUsInteraction.orderStatus;

  // The payment is made, and its answer lost.
  await control.setScenario('rewards', 'answer-lost', { only: 'stake' });
  await expect(place('first')).rejects.toThrow();
  expect(readStatus()).toBeNull();
  await control.setScenario('rewards', 'normal');

  await expect(place('later')).rejects.toThrow('paid before');
  expect(readStatus()).toBe('failed');
  expect(await PredictController.getBalance()).toBe(amountUsd);

  await place('first');
  expect(readStatus()).toBe('executed');
  expect(await PredictController.getPositions({})).toHaveLength(1);
  expect(await PredictController.getBalance()).toBeLessThan(1);
}, 90_000);
