/*
 * Starts the local back ends and the Expo server as child processes and prints where to open them
 * once the app's script has been built. Each side is told the other's address, so the app's port
 * is settled before either starts. The children's output is shown only after the addresses, so
 * that these aren't buried while building; `endWith` listens from the start and can still tell why
 * a child ended early.
 */
import type { ChildProcess } from 'node:child_process';
import { tokens } from 'local-world/addresses';
import { testWallets } from 'local-world/wallets';
import { buildScript } from '../lib/buildScript';
import { EXPO_ENV } from '../lib/bundle';
import { freePort, isFree, isStopping, start, stopAll, stopOnSignals } from '../lib/processes';
import { startWorld, usualPort } from '../lib/world';

/**
 * The amount is in the token's smallest unit: with six decimals, 1.5e6 is 1.5 tokens.
 */
const PAYMENT_LINK = `ethereum:${tokens.dollar.address}@1/transfer?address=${testWallets.manyAccounts.addresses[1]}&uint256=1.5e6`;

/** Runs the wallet in a browser with everything it talks to. `--port N` fixes the app's port. */
export async function main(args: string[]): Promise<void> {
  stopOnSignals();
  // A port that was asked for is used or refused, never replaced by another. Without the flag, a
  // free one is looked for.
  const wanted = args.includes('--port') ? Number(args[args.indexOf('--port') + 1]) : undefined;
  if (wanted !== undefined && !(await isFree(wanted))) {
    console.error(
      `Port ${wanted} is in use. Stop what runs there, or start with another: npm start -- --port ${wanted + 1}`,
    );
    process.exitCode = 1;
    return;
  }
  const appPort = wanted ?? (await freePort(usualPort()));
  const address = `http://localhost:${appPort}`;
  console.log('Starting the local back ends and building the app. The first time takes some minutes ...');
  const { child: world, url: worldUrl } = await startWorld({ appUrl: address });
  const app = start('expo', ['start', '--port', String(appPort), '--localhost'], {
    env: { ...EXPO_ENV, EXPO_PUBLIC_LOCAL_WORLD: worldUrl },
  });
  // Attached before the waits below, so that a child that fails during the start ends the run at
  // once and not only after the time limit of `answers`.
  for (const [name, child] of Object.entries({ 'The local back ends': world, 'The app': app })) endWith(name, child);

  await Promise.all([answers(`${worldUrl}/control`), answers(`${address}/status`)]);
  const page = await (await fetch(address)).text();
  const script = page.match(/src="([^"]+\.bundle[^"]*)"/)?.[1];
  // The address stands in HTML, where `&` is written `&amp;`; left so, the query would reach the
  // bundler with wrong names. `new URL` completes an address that begins with a slash.
  if (script) await waitForApp(new URL(script.replaceAll('&amp;', '&'), address));
  console.log(`
Vornel runs at ${address}
The control page, with money, an inviter, a funded phrase and all else to try it with: ${worldUrl}
A dapp to connect it to, also the home page of its browser (menu, "Browser"): ${worldUrl.replace('127.0.0.1', 'dapp.localhost')}
A payment link of 1.5 LUSD: ${address}/?link=${encodeURIComponent(PAYMENT_LINK)}
A dapp on another device, in a second terminal: npm run dapp

Stop it with Ctrl-C.
`);
  app.stdout?.on('data', (chunk) => process.stdout.write(chunk));
  app.stderr?.on('data', (chunk) => process.stderr.write(chunk));
  world.stdout?.on('data', (chunk) => process.stdout.write(chunk));
  world.stderr?.on('data', (chunk) => process.stderr.write(chunk));
}

/** Without this wait, the opened app would show an empty page for minutes. */
async function waitForApp(script: URL): Promise<void> {
  let told = 0;
  const failure = await buildScript(script, {
    onProgress(percent) {
      // Tells of progress in steps of at least ten points: after 12, the next line comes at 22 or
      // later.
      if (percent < told + 10) return;
      told = percent;
      console.log(`The app is built to ${percent}% ...`);
    },
  }).catch((error) => {
    // Ctrl-C ends the bundler while it answers.
    if (!isStopping) throw error;
    return undefined;
  });
  // A build that fails doesn't end the command. The server stays up, so a mended file needs only a
  // reload.
  if (failure) console.error(`\nThe app can't be built yet:\n${failure}\n\nMend it, then load the page again.`);
}

/** The app and the back ends need each other: when one ends by itself, say why and end the other. */
function endWith(name: string, child: ChildProcess) {
  let last = '';
  const keep = (chunk: Buffer) => {
    // Keeps just the last 4000 characters, so a child that runs for hours doesn't fill the memory.
    last = (last + chunk.toString('utf8')).slice(-4000);
  };
  child.stdout?.on('data', keep);
  child.stderr?.on('data', keep);
  child.on('exit', (code) => {
    // The code is null when a signal ended the child. That, a clean exit and a stop already under
    // way are no failures to report.
    if (isStopping || code === null || code === 0) return;
    console.error(`${name} ended (${code}):\n${last}`);
    void stopAll().then(() => process.exit(1));
  });
}

async function answers(url: string, seconds = 60): Promise<void> {
  const deadline = Date.now() + seconds * 1000;
  while (Date.now() < deadline) {
    // Any HTTP response counts, even an error status, because `fetch` rejects only when no
    // response arrives. The limit of two seconds keeps one hanging request from using up the whole
    // wait.
    const isUp = await fetch(url, { signal: AbortSignal.timeout(2000) }).then(
      () => true,
      () => false,
    );
    if (isUp) return;
    await new Promise((resolve) => setTimeout(resolve, 100));
  }
  throw new Error(`${url} did not answer within ${seconds} s`);
}
