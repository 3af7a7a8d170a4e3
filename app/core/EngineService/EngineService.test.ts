import { configureStore } from '@reduxjs/toolkit';
import { afterEach, beforeEach, expect, it } from 'vitest';
import Engine from '~/core/Engine';
import { ReduxService } from '~/core/redux/ReduxService';
import { fileStorage } from '~/platform/file-storage';
import { simulatedPhone } from '~/platform/simulated-phone';
import { engineReducer } from '~/reducers/engine';
import { flushPersistence } from '~/store/persistence';
import type { AppStore } from '~/store/types';
import { EngineService } from './index';

const mirror = () => ReduxService.store.getState().engine.backgroundState;

beforeEach(async () => {
  simulatedPhone.restoreDefaults();
  for (const name of await fileStorage.list()) await fileStorage.remove(name);
  ReduxService.store = configureStore({ reducer: { engine: engineReducer } }) as unknown as AppStore;
});
afterEach(() => Engine.destroyEngine());

it('starts from what the last run has left, and mirrors every change', async () => {
  expect(await EngineService.start()).toBe(true);
  expect(mirror().AddressBookController).toEqual({ addressBook: {} });
  Engine.context.AddressBookController.set('0xA1', 'Ada', '0x1');
  expect(mirror().AddressBookController).toEqual({ addressBook: {} });
  EngineService.flushState();
  expect(mirror().AddressBookController).toBe(Engine.state.AddressBookController);

  await flushPersistence('AddressBookController');
  await Engine.destroyEngine();
  expect(() => Engine.context).toThrow('Engine does not exist');
  expect(await EngineService.start()).toBe(true);
  expect(Engine.context.AddressBookController.list()).toMatchObject([{ name: 'Ada' }]);
});
