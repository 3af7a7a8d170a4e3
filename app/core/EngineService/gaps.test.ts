import { isObject } from '@nembra/primitives';
import { testWallets } from 'local-world/wallets';
import { expect, it, vi } from 'vitest';
import { Authentication } from '~/core/Authentication';
import { Engine } from '~/core/Engine';
import { fileStorage } from '~/platform/file-storage';
import { installWallet, startWallet } from '~/test/startWallet';

vi.mock('~/core/Encryptor', async (importActual) => {
  const { encryptorFactory } = await importActual<typeof import('~/core/Encryptor')>();
  return { encryptorFactory: () => encryptorFactory(2) };
});

const { password } = testWallets.funded;

/** Finds the paths of the records in a state. Below the top level, the first member of a record stands for all. */
function findRecords(value: unknown, depth = 3, path: string[] = []): string[][] {
  if (!isObject(value)) return [];
  const names = depth > 0 ? Object.keys(value).slice(0, path.length > 0 ? 1 : undefined) : [];
  const inside = names.flatMap((name) => findRecords(value[name], depth - 1, [...path, name]));
  return path.length > 0 ? [path, ...inside] : inside;
}

function withNullAt([name = '', ...rest]: string[], value: Record<string, unknown>): Record<string, unknown> {
  return { ...value, [name]: rest.length > 0 ? withNullAt(rest, value[name] as Record<string, unknown>) : null };
}

it('opens with null in place of any record of any state', async () => {
  for (const level of ['log', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
  await installWallet(testWallets.funded);
  const first = await startWallet();
  await Authentication.unlockWallet({ password });
  const states = Object.entries(Engine.state).filter(([name]) => name !== 'KeyringController');
  await first.stop();

  const gaps = states.map(([name, state]) => ({ name, state, paths: findRecords(state) }));
  const most = Math.max(...gaps.map(({ paths }) => paths.length));
  expect(most).toBeGreaterThan(5);
  // Replaces one record in each state at a time: a start for every single record would take minutes.
  for (let turn = 0; turn < most; turn++) {
    for (const { name, state, paths } of gaps) {
      const path = paths[turn];
      const stored = path ? withNullAt(path, state as Record<string, unknown>) : state;
      await fileStorage.write(`persist-${name}`, JSON.stringify(stored));
    }
    const { stop } = await startWallet();
    const nulls = gaps.map(({ name, paths }) => [name, ...(paths[turn] ?? [])].join('.'));
    await expect(Authentication.unlockWallet({ password }), nulls.join(', ')).resolves.toBeUndefined();
    await stop();
  }
  expect(await fileStorage.list('damaged-')).toEqual([]);
});
