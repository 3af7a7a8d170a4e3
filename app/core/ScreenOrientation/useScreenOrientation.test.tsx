/*
 * Renders the hook and checks that a screen restores the portrait lock on closing only if it had
 * allowed the app to turn.
 */
import { expect, it } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { simulatedPhone } from '~/platform/simulated-phone';
import { ScreenOrientationService, useScreenOrientation } from './index';

it('locks the app to portrait only after a screen that let it turn', async () => {
  // Another test of this page may have drawn a chart that locks the orientation again.
  await ScreenOrientationService.allowLandscape();
  const upright = await renderHook(() => useScreenOrientation({ allowLandscape: false }));
  await upright.unmount();
  expect(ScreenOrientationService.isLockedToPortrait()).toBe(false);

  const chart = await renderHook(() => useScreenOrientation({ allowLandscape: true }));
  expect(simulatedPhone.settings.mayRotate).toBe(true);
  await chart.unmount();
  // The hook's cleanup starts the lock without waiting for it, so the lock may still be pending
  // when `unmount` resolves.
  await expect.poll(ScreenOrientationService.isLockedToPortrait).toBe(true);
  expect(simulatedPhone.settings.mayRotate).toBe(false);
});
