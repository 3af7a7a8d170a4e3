import { afterEach, beforeEach, expect, it, vi } from 'vitest';

beforeEach(() => vi.resetModules());
afterEach(() => vi.unstubAllEnvs());

const load = () => import('~/platform/build-settings');

it('takes everything from the local world unless told otherwise', async () => {
  vi.stubEnv('EXPO_PUBLIC_LOCAL_WORLD', 'http://127.0.0.1:9999');
  vi.stubEnv('EXPO_PUBLIC_GAS_URL', 'http://127.0.0.1:1/gas');
  const { buildSettings, nodeUrl } = await load();
  expect(nodeUrl('mainnet')).toBe('http://127.0.0.1:9999/chains/mainnet/v3/local');
  expect(buildSettings.vornUrl).toBe('http://127.0.0.1:9999/vorn');
  expect(buildSettings.gasUrl).toBe('http://127.0.0.1:1/gas');
});

it('refuses a production build until every setting that it names is there', async () => {
  vi.stubEnv('NODE_ENV', 'production');
  const error: Error = await load().then(
    () => new Error('it loaded'),
    (thrown) => thrown,
  );
  const names = error.message.match(/EXPO_PUBLIC_\w+/g) ?? [];
  expect(names).toContain('EXPO_PUBLIC_NODE_URL_FORM');

  for (const name of names) vi.stubEnv(name, `https://${name.toLowerCase()}.example`);
  vi.resetModules();
  const { buildSettings, environmentKind } = await load();
  expect(environmentKind).toBe('production');
  expect(Object.values(buildSettings).filter((value) => !value.endsWith('.example'))).toEqual([]);
});
