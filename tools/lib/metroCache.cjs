const { createHash } = require('node:crypto');
const { mkdirSync, readdirSync, readFileSync, rmSync, statSync, utimesSync } = require('node:fs');
const { homedir } = require('node:os');
const { join } = require('node:path');
const { FileStore } = require('metro-cache');

const CHECKOUT = join(__dirname, '..', '..');
const KEEP_UNUSED_MS = 7 * 24 * 60 * 60 * 1000;
/** The packages that rewrite code, and viem, whose inner paths `importFromSource` writes into it. */
const REWRITERS = /babel|metro|terser|hermes|worklets|\/viem$/;

/**
 * Metro's `cacheVersion` and `cacheStores`. All checkouts of a user share one cache, so a new one bundles in a fifth of
 * the time. A release uses its own checkout's cache only, so that it contains no code from another checkout and its
 * keys reach none.
 */
exports.configureCache = function configureCache({ isRelease }) {
  const cacheVersion = hashWhatMetroOverlooks();
  const own = new FileStore({ root: join(CHECKOUT, '.cache', 'metro') });
  const sharedFolder = isRelease ? undefined : openSharedFolder(cacheVersion);
  const store = sharedFolder ? shareBetweenCheckouts({ own, shared: new FileStore({ root: sharedFolder }) }) : own;
  return { cacheVersion, cacheStores: [store] };
};

/**
 * Code that contains this checkout's path, as development code does, is not shared: it would load the wrong files
 * elsewhere.
 */
function shareBetweenCheckouts({ own, shared, checkout = CHECKOUT }) {
  const asWritten = JSON.stringify(checkout).slice(1, -1);
  return {
    get: async (key) => (await shared.get(key)) ?? own.get(key),
    set: (key, entry) => (JSON.stringify(entry).includes(asWritten) ? own : shared).set(key, entry),
    clear() {
      own.clear();
      shared.clear();
    },
  };
}
exports.shareBetweenCheckouts = shareBetweenCheckouts;

/** Metro's own cache key covers a file's path, its content and the Babel config. This hash covers the other inputs. */
function hashWhatMetroOverlooks() {
  const read = (name) => readFileSync(join(CHECKOUT, name), 'utf8');
  const settings = Object.entries(process.env).filter(([name]) => /^(EXPO_PUBLIC_|(NODE|BABEL)_ENV$)/.test(name));
  const rewriters = Object.entries(JSON.parse(read('node_modules/.package-lock.json')).packages)
    .filter(([name]) => REWRITERS.test(name))
    .map(([name, { version }]) => [name, version]);
  const inputs = [settings.sort(), rewriters.sort(), read('app.config.ts'), read('tools/lib/importFromSource.cjs')];
  return createHash('sha256').update(JSON.stringify(inputs)).digest('hex').slice(0, 16);
}

/** Opens the folder of this cache version, and deletes those that are no longer used. Undefined if that fails. */
function openSharedFolder(version) {
  const parent = join(process.env.XDG_CACHE_HOME || join(homedir(), '.cache'), 'nembra', 'metro');
  const folder = join(parent, version);
  try {
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    utimesSync(folder, new Date(), new Date());
    for (const other of readdirSync(parent).map((name) => join(parent, name))) {
      if (Date.now() - statSync(other).mtimeMs > KEEP_UNUSED_MS) rmSync(other, { recursive: true, force: true });
    }
    return folder;
  } catch {
    return undefined;
  }
}
