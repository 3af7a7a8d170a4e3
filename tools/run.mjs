// Starts a command of tools/commands. Plain JavaScript on Node alone, since it also runs before anything is installed.
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

const root = fileURLToPath(new URL('..', import.meta.url));
process.chdir(root);

const [major = 0, minor = 0] = process.versions.node.split('.').map(Number);
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(`Node 20.19 or later is needed; this is ${process.versions.node}.`);
  process.exit(1);
}

if (!isInstalled()) {
  console.log('Installing packages ...');
  // Some packages name a newer Node for parts of theirs that only their own makers run.
  const { status } = spawnSync('npm', ['ci', '--no-audit', '--no-fund', '--prefer-offline', '--loglevel=error'], {
    stdio: 'inherit',
    shell: process.platform === 'win32',
  });
  if (status !== 0) {
    console.error('The packages could not be installed. Check the connection to the package registry and try again.');
    process.exit(1);
  }
}

const { register } = await import('tsx/esm/api');
register();
const [command, ...args] = process.argv.slice(2);
const { main } = await import(`./commands/${command}.ts`);
await main(args);

/** True when every package of the lock file lies in node_modules in just that version. */
function isInstalled() {
  if (!existsSync('node_modules/.package-lock.json')) return false;
  const wanted = JSON.parse(readFileSync('package-lock.json', 'utf8')).packages;
  const present = JSON.parse(readFileSync('node_modules/.package-lock.json', 'utf8')).packages;
  return Object.entries(wanted).every(
    ([name, { version, optional, link }]) => !name || optional || link || present[name]?.version === version,
  );
}
