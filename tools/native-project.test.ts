import { copyFileSync, existsSync, mkdtempSync, readdirSync, readFileSync, rmSync, symlinkSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { EXPO_ENV } from './lib/bundle';
import { run } from './lib/processes';

/** The permissions that users see before they install the app, or are asked for. */
const PERMISSIONS = [
  // Only the search for a Ledger needs it, and only up to Android 11.
  'ACCESS_COARSE_LOCATION up to 30',
  'ACCESS_FINE_LOCATION up to 30',
  'ACCESS_NETWORK_STATE',
  'BLUETOOTH',
  'BLUETOOTH_ADMIN',
  'BLUETOOTH_CONNECT',
  'BLUETOOTH_SCAN',
  'CAMERA',
  // The library that blocks screenshots needs it at each start, and would crash the app without it.
  'DETECT_SCREEN_CAPTURE',
  'INTERNET',
  'POST_NOTIFICATIONS',
  'USE_BIOMETRIC',
  'USE_FINGERPRINT',
  'VIBRATE',
];

const folder = mkdtempSync(join(tmpdir(), 'native-project-'));
const read = (path: string) => readFileSync(join(folder, 'android', path), 'utf8');

// The plugins throw if they do not find the text that they change.
beforeAll(async () => {
  for (const name of readdirSync('.').filter((entry) => !['android', '.git', 'package.json'].includes(entry))) {
    symlinkSync(resolve(name), join(folder, name));
  }
  copyFileSync('package.json', join(folder, 'package.json'));
  const args = ['prebuild', '--platform', 'android', '--no-install'];
  const { exitCode, output } = await run('expo', args, { cwd: folder, env: { ...EXPO_ENV, CI: '1' } });
  expect(exitCode, output).toBe(0);
});
afterAll(() => rmSync(folder, { recursive: true }));

it('the Android project has exactly the permissions that the app and its libraries need', () => {
  const own = findPermissions(read('app/src/main/AndroidManifest.xml'));
  // An entry replaces a library's only if both have the same element name.
  const named = new Set(own.map(({ element, name }) => element + name));
  const ofLibraries = findManifests()
    .flatMap((path) => findPermissions(readFileSync(path, 'utf8')))
    .filter(({ element, name }) => !named.has(element + name));
  const asked = [...own, ...ofLibraries].filter(({ isRemoved }) => !isRemoved);
  const lines = asked.map(({ name, limit }) => (limit ? `${name} up to ${limit}` : name));
  expect([...new Set(lines)].sort()).toEqual(PERMISSIONS);
});

it('the permission for the location replaces that of the Bluetooth library, which has no limit', () => {
  const entries = read('app/src/main/AndroidManifest.xml').match(/<[^>]*_LOCATION"[^>]*>/g);
  expect(entries).toHaveLength(2);
  for (const entry of entries ?? []) expect(entry).toMatch(/^<uses-permission-sdk-23 .*tools:node="replace"/);
});

it('every build mends the libraries first', () => {
  expect(read('settings.gradle')).toContain('"tools/library-mends/mendLibraries.cjs"');
});

function findPermissions(manifest: string) {
  return [...manifest.matchAll(/<(uses-permission[\w-]*)[^>]*android:name="android\.permission\.(\w+)"[^>]*>/g)].map(
    ([entry, element = '', name]) => ({
      element,
      name,
      limit: /maxSdkVersion="(\d+)"/.exec(entry)?.[1],
      isRemoved: entry.includes('tools:node="remove"'),
    }),
  );
}

function findManifests(): string[] {
  const packages = readdirSync('node_modules').flatMap((name) =>
    name.startsWith('@') ? readdirSync(join('node_modules', name)).map((inner) => `${name}/${inner}`) : [name],
  );
  return packages.flatMap((name) => {
    const main = join('node_modules', name, 'android/src/main');
    // A library may also have a manifest for older builds. The first one found is used.
    const paths = ['AndroidManifestNew.xml', 'AndroidManifest.xml'].map((file) => join(main, file));
    return paths.filter((path) => existsSync(path)).slice(0, 1);
  });
}
