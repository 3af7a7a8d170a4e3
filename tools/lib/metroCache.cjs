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
 * the time. A release keeps to its own checkout: it takes no code that another has made, and leaves its keys to none.
 */
exports.configureCache = function configureCache({ isRelease }) {
  const cacheVersion = hashWhatMetroOverlooks();
  const own = new FileStore({ root: join(CHECKOUT, '.cache', 'metro') });
  const sharedFolder = isRelease ? undefined : openSharedFolder(cacheVersion);
  const store = sharedFolder ? shareBetweenCheckouts({ own, shared: new FileStore({ root: sharedFolder }) }) : own;
  return { cacheVersion, cacheStores: [store] };
};

/** Code that names this checkout, as that for development does, would lead another checkout to the wrong files. */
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

/** Metro knows an entry by the file's path in the checkout, its content and the Babel config. More goes into it. */
function hashWhatMetroOverlooks() {
  const read = (name) => readFileSync(join(CHECKOUT, name), 'utf8');
  const settings = Object.entries(process.env).filter(([name]) => /^(EXPO_PUBLIC_|(NODE|BABEL)_ENV$)/.test(name));
  const rewriters = Object.entries(JSON.parse(read('node_modules/.package-lock.json')).packages)
    .filter(([name]) => REWRITERS.test(name))
    .map(([name, { version }]) => [name, version]);
  const inputs = [settings.sort(), rewriters.sort(), read('app.config.ts'), read('tools/lib/importFromSource.cjs')];
  return createHash('sha256').update(JSON.stringify(inputs)).digest('hex').slice(0, 16);
}

/** One folder for each version, so that those of long ago can go. None where the user has no place for caches. */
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
