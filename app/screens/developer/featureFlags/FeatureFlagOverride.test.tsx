/*
 * Edits one flag through the screen and compares the controller's state after each step. The steps
 * build on each other: a refused value, an accepted one, a cancelled reset and a confirmed one.
 */
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { withoutOverrides } from '~/core/Engine/controllers/remote-feature-flag-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { press } from '~/test/gestures';
import { renderFeature } from '~/test/renderFeature';
import { FeatureFlagOverrideSelectorsIDs as ids } from '../testIds';
import { FeatureFlagOverride } from './FeatureFlagOverride';

it("overrides the service's value on this phone, refuses invalid JSON, and resets everything", async () => {
  await renderFeature({ home: FeatureFlagOverride });
  const { RemoteFeatureFlagController: controller } = EngineHolder.context;
  const flag = 'lampColour';
  // The flag exists only as an override, which is enough for it to get a row in the list.
  controller.setFlagOverride(flag, 'red');

  await press(ids.getEdit(flag));
  await page.getByTestId(ids.VALUE_INPUT).fill('{enabled');
  await press(ids.SAVE_BUTTON);
  await expect.element(page.getByText('This is not JSON.')).toBeVisible();
  // Refused text must leave the earlier override in place.
  expect(controller.state.localOverrides).toEqual({ [flag]: 'red' });
  await page.getByTestId(ids.VALUE_INPUT).fill('{"own":[1]}');
  await press(ids.SAVE_BUTTON);
  await expect.poll(() => controller.state.remoteFeatureFlags[flag]).toEqual({ own: [1] });
  // The override must not appear among the values that came from the service.
  expect(withoutOverrides(controller.state).remoteFeatureFlags).not.toHaveProperty(flag);

  // Cancel comes first, while there is still an override to keep. After Clear All the flag is
  // undefined, because the service has no value for it.
  for (const [answer, value] of [
    ['Cancel', { own: [1] }],
    ['Clear All', undefined],
  ] as const) {
    await press(ids.CLEAR_BUTTON);
    await page.getByRole('alertdialog').getByRole('button', { name: answer }).click();
    await expect.poll(() => controller.state.remoteFeatureFlags[flag]).toEqual(value);
  }
});
