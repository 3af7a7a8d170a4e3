import { beforeEach, expect, it, vi } from 'vitest';
import { fileStorage } from '~/platform/file-storage';
import { clearPhone } from '~/test/clearPhone';
import { AppLogger } from '~/util/logger';
import { removeDamagedFiles } from '../persistence';
import { bringStoredStateUpToDate, MIGRATION_ERROR_HAPPENED, version } from '.';

const { damage } = vi.hoisted(() => ({ damage: vi.fn<(bg: Record<string, unknown>) => void>() }));
vi.mock('./steps', async (importActual) => {
  const actual = await importActual<typeof import('./steps')>();
  const migrations = [...actual.migrations];
  migrations[149] = async (state) => {
    damage((state as { engine: { backgroundState: Record<string, unknown> } }).engine.backgroundState);
    return state;
  };
  return { ...actual, migrations };
});

const old = {
  'persist-root': '{"settings":{"lockTime":0},"_persist":{"version":148}}',
  'persist-KeyringController': '{"vault":"all that they have"}',
  'persist-AddressBookController': '{"addressBook":{"0x1":{}}}',
};

beforeEach(clearPhone);

it.each([
  { name: 'a step that fails', how: () => fail() },
  {
    name: 'a step that changes the vault',
    how: (bg: Record<string, unknown>) => void Object.assign(bg, { KeyringController: { vault: '' } }),
  },
])('starts with the vault only after $name, and keeps the rest until the wallet is erased', async ({ how }) => {
  damage.mockImplementation(how);
  vi.spyOn(AppLogger, 'error').mockReturnValue();
  for (const [name, text] of Object.entries(old)) await fileStorage.write(name, text);
  await bringStoredStateUpToDate();
  expect(await fileStorage.read('persist-KeyringController')).toBe(old['persist-KeyringController']);
  expect(await fileStorage.read('persist-AddressBookController')).toBeUndefined();
  expect(await fileStorage.read(MIGRATION_ERROR_HAPPENED)).toBe('true');
  expect(await fileStorage.read('damaged-before-migration')).toContain('"addressBook":{"0x1":{}}');
  await bringStoredStateUpToDate();
  expect(damage).toHaveBeenCalledOnce();
  await removeDamagedFiles();
  expect(await fileStorage.list('damaged-')).toEqual([]);
  damage.mockReset();
});

it('applies the newer steps when it finishes a migration that an older app version has started', async () => {
  await fileStorage.write('migration-result', JSON.stringify(old));
  await bringStoredStateUpToDate();
  expect(damage).toHaveBeenCalledOnce();
  expect(JSON.parse((await fileStorage.read('persist-root')) ?? '')).toMatchObject({ _persist: { version } });
  expect(await fileStorage.read('persist-AddressBookController')).toContain('"0x1"');
  damage.mockReset();
});

const vault = JSON.stringify({ data: 'all "that" they have', iv: 'a\\b' });
const engine = { backgroundState: { KeyringController: { vault } } };

it.each([
  { name: 'a damaged root', root: JSON.stringify({ engine, _persist: { version: 20 } }).slice(0, -9) },
  {
    name: 'a damaged root of texts within texts',
    root: JSON.stringify({ engine: JSON.stringify(engine), _persist: '{}' }).slice(0, -9),
  },
  { name: 'a root without a version', root: JSON.stringify({ engine }) },
])('saves the vault from $name', async ({ root }) => {
  vi.spyOn(AppLogger, 'error').mockReturnValue();
  await fileStorage.write('persist-root', root);
  await fileStorage.write('migration-result', '{"persist-ro');
  await bringStoredStateUpToDate();
  expect(JSON.parse((await fileStorage.read('persist-KeyringController')) ?? '')).toEqual({ vault });
  expect(await fileStorage.read(MIGRATION_ERROR_HAPPENED)).toBe('true');
  expect(await fileStorage.read('migration-result')).toBeUndefined();
});

function fail(): never {
  throw new Error('No');
}
