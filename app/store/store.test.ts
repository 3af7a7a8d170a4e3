import { beforeEach, expect, it } from 'vitest';
import { setCompletedOnboarding } from '~/actions/onboarding';
import { setLockTime, toggleBasicFunctionality } from '~/actions/settings';
import { logIn, seedphraseBackedUp, setExistingUser } from '~/actions/user';
import { fileStorage } from '~/platform/file-storage';
import { simulatedPhone } from '~/platform/simulated-phone';
import { createStore } from './createStore';
import { persistSlices } from './persistSlices';
import type { AppStore } from './types';

const restart = async (change?: (store: AppStore) => void) => {
  const store = createStore();
  const persistence = await persistSlices(store);
  change?.(store);
  await persistence.flush();
  persistence.stop();
  return store.getState();
};

beforeEach(async () => {
  simulatedPhone.restoreDefaults();
  for (const name of await fileStorage.list()) await fileStorage.remove(name);
});

it("keeps the user's choices, but not what belongs to one run", async () => {
  await restart((store) => {
    store.dispatch(setExistingUser(true));
    store.dispatch(setCompletedOnboarding(true));
    store.dispatch(setLockTime('5000'));
    store.dispatch(logIn());
  });
  const { user, onboarding, settings, engine } = await restart();
  expect(user).toMatchObject({ existingUser: true, userLoggedIn: false });
  expect(onboarding.completedOnboarding).toBe(true);
  expect(settings.lockTime).toBe(5000);
  expect(engine).toEqual({ backgroundState: {} });
});

it('lays initial values under fields that an older version did not store', async () => {
  await fileStorage.write('persist-root', JSON.stringify({ settings: { lockTime: -1 }, gone: { away: true } }));
  const state = await restart();
  expect(state.settings).toMatchObject({ lockTime: -1, basicFunctionalityEnabled: true });
  expect(state).not.toHaveProperty('gone');
});

it('never writes over choices that it could not read', async () => {
  await restart((store) => store.dispatch(toggleBasicFunctionality(false)));
  const store = createStore();
  simulatedPhone.set({ isFileStorageFailing: true });
  const persistence = await persistSlices(store);
  simulatedPhone.set({ isFileStorageFailing: false });
  expect(store.getState().settings.basicFunctionalityEnabled).toBe(false);
  store.dispatch(setLockTime(0));
  await expect(persistence.flush()).rejects.toThrow('cannot be stored');
  expect((await restart()).settings).toMatchObject({ basicFunctionalityEnabled: false, lockTime: 30_000 });
});

it('sets a damaged file aside and begins anew', async () => {
  await fileStorage.write('persist-root', '{"settings":');
  expect((await restart()).settings.lockTime).toBe(30_000);
  expect(await fileStorage.read('damaged-persist-root')).toBe('{"settings":');
});

it('forgets with the wallet that its recovery phrase was backed up', () => {
  const store = createStore();
  for (const action of [setExistingUser(true), seedphraseBackedUp(), setExistingUser(true)]) store.dispatch(action);
  expect(store.getState().user.seedphraseBackedUp).toBe(true);
  store.dispatch(setExistingUser(false));
  expect(store.getState().user.seedphraseBackedUp).toBe(false);
});
