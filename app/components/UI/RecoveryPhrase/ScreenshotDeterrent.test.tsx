import { expect, it } from 'vitest';
import { render } from 'vitest-browser-react';
import { simulatedPhone } from '~/platform/simulated-phone';
import { ScreenshotDeterrent } from './ScreenshotDeterrent';

it('lets no picture be taken of what is forgotten while the app is left', async () => {
  simulatedPhone.restoreDefaults();
  const { unmount } = await render(<ScreenshotDeterrent />);
  simulatedPhone.set({ appPhase: 'background' });
  await unmount();
  expect(simulatedPhone.settings.screenCaptureForbiddenBy).toHaveLength(1);
  simulatedPhone.set({ appPhase: 'active' });
  expect(simulatedPhone.settings.screenCaptureForbiddenBy).toEqual([]);
});
