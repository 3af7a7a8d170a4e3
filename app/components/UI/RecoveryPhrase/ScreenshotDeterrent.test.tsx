import { expect, it } from 'vitest';
import { render } from 'vitest-browser-react';
import { simulatedPhone } from '~/platform/simulated-phone';
import { ScreenshotDeterrent } from './ScreenshotDeterrent';

it('forbids screenshots of a secret until the app has returned to the foreground', async () => {
  simulatedPhone.restoreDefaults();
  const { unmount } = await render(<ScreenshotDeterrent />);
  simulatedPhone.set({ appPhase: 'background' });
  await unmount();
  expect(simulatedPhone.settings.screenCaptureForbiddenBy).toHaveLength(1);
  simulatedPhone.set({ appPhase: 'active' });
  expect(simulatedPhone.settings.screenCaptureForbiddenBy).toEqual([]);
});
