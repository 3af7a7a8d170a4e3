/*
 * Drives the first prediction sheet in a browser against a local world whose services can be made
 * slow or lose an answer. One run goes through an abandoned confirmation, a payment whose answer
 * is lost and a retry that succeeds. It then checks that there is exactly one position and that
 * the balance has not dropped.
 */
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { press } from '~/test/gestures';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { REWARDS_SHEETS } from '../routes';

const control = controlWorld(worldUrl);

// The scenarios are reset first, so that the calls after them get normal answers. If no
// subscription can be found, the lookup yields null and there is nothing to opt out of.
afterEach(async () => {
  await control.setScenario('rewards', 'normal');
  await control.setScenario('polymarket', 'normal');
  const { RewardsController } = Engine.context;
  const id = await RewardsController.getCandidateSubscriptionId().catch(() => null);
  if (id) await RewardsController.optOut(id);
});

it("places a first prediction with the programme's stake, once, and without the member’s own money", async () => {
  const { store } = await renderFeature({ sheets: REWARDS_SHEETS }, testWallets.funded);
  const { AccountsController, PredictController, RemoteFeatureFlagController, RewardsController } = Engine.context;
  await RemoteFeatureFlagController.updateRemoteFeatureFlags();
  await RewardsController.optIn([AccountsController.getSelectedAccount()]);
  // Read after the opt-in and before the sheet opens, so the comparison at the end covers just the
  // prediction.
  const before = await PredictController.getBalance();
  const { MODAL } = RouteNames;
  NavigationHolder.navigation?.navigate(MODAL.ROOT_MODAL_FLOW, { screen: MODAL.REWARDS_FIRST_PREDICTION_SHEET });

  await expect.element(page.getByTestId(/^first-predict-on-us-choice-/).first()).toBeVisible();
  await page
    .getByTestId(/^first-predict-on-us-choice-/)
    .first()
    .click();
  // The user's region is not known yet. Another outcome is chosen before it is.
  await control.setScenario('polymarket', 'slow', { only: '/geoblock' });
  // The confirmation is now waiting for the slow region check. Choosing the last token remounts
  // the order step, because its key is the token's id.
  await press('first-predict-on-us-confirm');
  await page
    .getByTestId(/^first-predict-on-us-order-token-/)
    .last()
    .click();
  // Waits until the region is known. Checked any earlier, the missing order would prove nothing,
  // as the confirmation could still be waiting.
  await vi.waitFor(() => expect(PredictController.state.eligibility.eligible).toBe(true));
  expect(store.getState().rewards.firstPredictionOnUsInteraction.orderStatus).toBeNull();
  // The payment is made, but its answer is lost.
  await control.setScenario('rewards', 'answer-lost', { only: 'stake' });
  // The lost answer must leave the order open to another try: the error is shown, and Back remains
  // because orderStatus is still null.
  await press('first-predict-on-us-confirm');
  await expect.element(page.getByTestId('first-predict-on-us-error')).toBeVisible();
  const back = page.getByRole('button', { name: 'Back' });
  await expect.element(back).toBeVisible();
  // A slow stake keeps the order pending long enough to see that Back has gone and that success is
  // not announced too early.
  await control.setScenario('rewards', 'slow', { only: 'stake' });
  await press('first-predict-on-us-confirm');
  // Another outcome, chosen meanwhile, would be paid with the member's own money.
  await expect.element(back).not.toBeInTheDocument();
  const placed = page.getByText('Prediction placed');
  expect(placed.query()).toBeNull();
  await expect.element(placed).toBeVisible();

  expect(store.getState().rewards.firstPredictionOnUsInteraction).toMatchObject({ orderStatus: 'executed' });
  expect(await PredictController.getPositions({})).toHaveLength(1);
  // The unspent part of the stake stays with the member.
  const after = await PredictController.getBalance();
  // The stake comes in and the order spends it, leaving less than 1. Starting from 50, the result
  // must be at least 50 and below 51; an order paid by the member would push it lower.
  expect(after).toBeGreaterThanOrEqual(before);
  expect(after).toBeLessThan(before + 1);
});
