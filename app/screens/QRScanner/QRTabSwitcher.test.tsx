import { beforeEach, expect, it, vi } from 'vitest';
import { RouteNames } from '~/navigation/routes';
import { simulatedPhone } from '~/platform/simulated-phone';
import { renderScreen } from '~/test/renderScreen';
import { QRTabSwitcher } from './QRTabSwitcher';

const KEY = 'ab'.repeat(32);

async function openScanner() {
  const onScanSuccess = vi.fn();
  const screen = await renderScreen(QRTabSwitcher, { name: RouteNames.QR_TAB_SWITCHER, params: { onScanSuccess } });
  return { screen, onScanSuccess };
}

beforeEach(() => simulatedPhone.restoreDefaults());

it('asks again for the camera, forbids screenshots, and passes on one code only once', async () => {
  simulatedPhone.set({ cameraAccess: 'denied' });
  const { screen, onScanSuccess } = await openScanner();
  const allow = screen.getByRole('button', { name: 'Allow camera' });
  await expect.element(allow).toBeVisible();
  simulatedPhone.set({ cameraAccess: 'granted' });
  await allow.click();
  await expect.element(screen.getByText('Hold the code inside the frame')).toBeVisible();
  expect(simulatedPhone.settings.screenCaptureForbiddenBy).toHaveLength(1);

  for (const codeInSight of [KEY, KEY, 'another']) simulatedPhone.set({ codeInSight });
  await expect.poll(() => onScanSuccess.mock.calls).toEqual([[{ private_key: KEY }, KEY]]);
});

it("scans after the camera has been allowed in the phone's settings", async () => {
  simulatedPhone.set({ cameraAccess: 'blocked', codeInSight: 'hello' });
  const { screen, onScanSuccess } = await openScanner();
  await screen.getByRole('button', { name: 'Open phone settings' }).click();
  simulatedPhone.set({ cameraAccess: 'granted', appPhase: 'active' });
  await expect.poll(() => onScanSuccess.mock.calls).toEqual([[{}, 'hello']]);
});
