import { expect, inject, it } from 'vitest';
import { readAndroidBundle } from './AndroidBundle';
import { START_POINTS } from './startPoints';

const bundle = readAndroidBundle(inject('androidFolder'));

it('a wallet that locks at once stays open while the phone asks for a permission, and no longer', async () => {
  const phone = await START_POINTS.home(bundle);
  const { ReduxService } = phone.load<typeof import('~/core/redux/ReduxService')>('app/core/redux/ReduxService.ts');
  const { setLockTime } = phone.load<typeof import('~/actions/settings')>('app/actions/settings/index.ts');
  const { EngineHolder } = phone.load<typeof import('~/core/Engine/holder')>('app/core/Engine/holder.ts');
  const { bluetooth } = phone.load<typeof import('~/platform/bluetooth')>('app/platform/bluetooth/index.ts');
  const { camera } = phone.load<typeof import('~/platform/camera')>('app/platform/camera/index.ts');
  const { phoneNotifications } = phone.load<typeof import('~/platform/notifications')>(
    'app/platform/notifications/index.ts',
  );
  ReduxService.store.dispatch(setLockTime(0));

  expect(await camera.requestAccess()).toBe('granted');
  expect(await bluetooth.ensurePermissions()).toBe(true);
  expect(await phoneNotifications.requestPermission()).toMatchObject({ status: 'authorized' });
  await phone.pass(1000);
  expect(EngineHolder.isUnlocked).toBe(true);

  // A page lets the user choose a file.
  phone.load('app/platform/web-view/index.ts');
  phone.emit('pageQuestion', true);
  phone.setAppState('background');
  await phone.pass(1000);
  phone.emit('pageQuestion', false);
  phone.setAppState('active');
  await phone.pass(1000);
  expect(EngineHolder.isUnlocked).toBe(true);

  phone.setAppState('background');
  await phone.pass(1000);
  expect(EngineHolder.isUnlocked).toBe(false);
});
