/*
 * Runs a wallet on a disk that fails at a chosen write step, then starts the Engine again from
 * what is left there. Each round moves the failure one step later, until a round finishes without
 * it. The helper returns the names whose flush resolved, and the second start must find these, the
 * privacy setting and the unchanged vault.
 */
import { configureStore } from '@reduxjs/toolkit';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Engine } from '~/core/Engine';
import { ReduxService } from '~/core/redux/ReduxService';
import { cronjobControllerReducer } from '~/reducers/cronjobController';
import { engineReducer } from '~/reducers/engine';
import { settingsReducer } from '~/reducers/settings';
import { flushPersistence } from '~/store/persistence';
import type { AppStore } from '~/store/types';
import { EngineService } from './index';
import { disk } from './killableDisk';

vi.mock('~/platform/file-storage', () => import('~/platform/file-storage/index.ts'));
// The mock yields the same module instance as the import of disk, so the test and the storage code
// share one map of files.
vi.mock('expo-file-system/legacy', () => import('./killableDisk'));

const fileOf = (name: string) => `disk/persistStore/persist-${name}`;
const VAULT = JSON.stringify({ vault: '{"data":"all the money"}' });
const FIRST_FILES = {
  KeyringController: VAULT,
  PreferencesController: JSON.stringify({ privacyMode: true }),
};

beforeEach(() => {
  for (const method of ['log', 'error'] as const) vi.spyOn(console, method).mockReturnValue();
  ReduxService.store = configureStore({
    reducer: { engine: engineReducer, cronjobController: cronjobControllerReducer, settings: settingsReducer },
  }) as unknown as AppStore;
});
afterEach(() => vi.restoreAllMocks());

it('loses nothing and replaces nothing, wherever the process is killed', async () => {
  let lifetime = 0;
  do {
    lifetime++;
    disk.texts.clear();
    for (const [name, text] of Object.entries(FIRST_FILES)) disk.texts.set(fileOf(name), text);
    // With a lifetime of 3, two steps complete, the third is cut short, and later ones throw
    // without changing the disk.
    disk.startProcess(lifetime);
    const saved = await liveWithWallet();
    const wasKilled = disk.isProcessKilled;
    // Otherwise start() would find this Engine still running and return true without reading the
    // disk.
    await Engine.destroyEngine();

    disk.startProcess();
    expect(await EngineService.start()).toBe(true);
    const { AddressBookController, KeyringController, PreferencesController } = Engine.context;
    const found = AddressBookController.list().map(({ name }) => name);
    // A name whose flush was cut short may be present too, so only the reported ones are compared.
    expect(found.slice(0, saved.length), `killed in step ${lifetime}`).toEqual(saved);
    expect(PreferencesController.state.privacyMode).toBe(true);
    expect(`{"vault":${JSON.stringify(KeyringController.state.vault)}}`).toBe(VAULT);
    await Engine.destroyEngine();
    expect(disk.texts.get(fileOf('KeyringController'))).toBe(VAULT);
    expect([...disk.texts.keys()].filter((path) => path.includes('/.'))).toEqual([]);
    if (!wasKilled) break;
  } while (lifetime < 1000);
  // Each file takes at least two steps.
  expect(lifetime).toBeGreaterThan(2 * disk.texts.size);
});

/** Returns the names that the wallet has reported as saved. */
async function liveWithWallet(): Promise<string[]> {
  const saved: string[] = [];
  expect(await EngineService.start()).toBe(true);
  try {
    for (const name of ['Ada', 'Grace', 'Edsger']) {
      Engine.context.AddressBookController.set(`0x${name}`, name, '0x1');
      await flushPersistence('AddressBookController');
      // If the flush for Grace throws, this line is skipped and the result is just Ada.
      saved.push(name);
    }
    await flushPersistence();
  } catch {
    // The process was killed.
  }
  return saved;
}
