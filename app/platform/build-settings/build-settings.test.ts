/*
 * Checks how settings are chosen from the environment or the local values, and that a production
 * load fails while required ones are missing. Variables are read as the modules load, so they are
 * stubbed before the import. The required names come from the error of a failed load, so no second
 * list is kept here.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';

// Without this, a later import would return the cached module with the values of an earlier
// environment.
beforeEach(() => vi.resetModules());
afterEach(() => vi.unstubAllEnvs());

const load = () => import('~/platform/build-settings');

it('uses the local back ends by default', async () => {
  vi.stubEnv('EXPO_PUBLIC_LOCAL_WORLD', 'http://127.0.0.1:9999');
  vi.stubEnv('EXPO_PUBLIC_GAS_URL', 'http://127.0.0.1:1/gas');
  const { buildSettings, nodeUrl } = await load();
  expect(nodeUrl('mainnet')).toBe('http://127.0.0.1:9999/chains/mainnet/v3/local');
  expect(buildSettings.vornUrl).toBe('http://127.0.0.1:9999/vorn');
  expect(buildSettings.gasUrl).toBe('http://127.0.0.1:1/gas');
});

it('rejects a production build while a required setting is missing', async () => {
  const names = await findRequiredSettings();
  expect(names).toContain('EXPO_PUBLIC_NODE_URL_FORM');

  for (const name of names) vi.stubEnv(name, `https://${name.toLowerCase()}.example`);
  vi.resetModules();
  const { buildSettings, environmentKind } = await load();
  expect(environmentKind).toBe('production');
  expect(Object.values(buildSettings).filter((value) => !value.endsWith('.example'))).toEqual([]);

  vi.stubEnv('EXPO_PUBLIC_HAS_TEST_OVERRIDES', 'true');
  vi.resetModules();
  await expect(load()).rejects.toThrow('EXPO_PUBLIC_HAS_TEST_OVERRIDES');
});

it("lists a release's settings in the example file, with all optional ones commented out", async () => {
  const read = (path: string) => readFileSync(new URL(path, import.meta.url), 'utf8');
  const find = (text: string, pattern: RegExp) => [...new Set(text.match(pattern))].sort();
  const files = readdirSync(new URL('.', import.meta.url), { recursive: true, encoding: 'utf8' });
  const code = files.filter((file) => /(?<!\.test)\.ts$/.test(file)).map(read);
  const example = read('../../../release.env.example');

  // Only uncommented lines match here, while the next check also accepts those after `# `.
  expect(find(example, /^\w+(?==)/gm)).toEqual(['EXPO_PUBLIC_ENVIRONMENT', ...(await findRequiredSettings())].sort());
  expect(find(example, /(?<=^|^# )EXPO_PUBLIC_\w+(?==)/gm)).toEqual(
    find(code.join(), /(?<=process\.env\.)EXPO_PUBLIC_(?!LOCAL_WORLD|HAS_TEST_OVERRIDES)\w+/g),
  );
});

async function findRequiredSettings(): Promise<string[]> {
  vi.stubEnv('NODE_ENV', 'production');
  const error: Error = await load().then(
    () => new Error('it loaded'),
    (thrown) => thrown,
  );
  // If the load succeeds, 'it loaded' holds no name, so the list is empty and the check for
  // EXPO_PUBLIC_NODE_URL_FORM fails.
  return error.message.match(/EXPO_PUBLIC_\w+/g) ?? [];
}
