/*
 * Connects to the wallet as a dapp over the channel named on the command line and prints the link
 * both as a QR code and as text. A simulated dapp then waits for the connection, asks for a
 * signature, next for a payment, and disconnects; the `cli` channel only waits for the login. Both
 * need a running local world, whose address is looked up before anything is opened.
 */
import { createInterface } from 'node:readline/promises';
import { playCli, simulatedDapps } from 'local-world/dapps';
import { testWallets } from 'local-world/wallets';
import encodeQR from 'qr';
import { findRunningWorld } from '../lib/world';

/** The channel that only logs a command-line client in. */
const CLI = 'cli';

/** Acts as a dapp on another device for the running `npm start`, over the named channel. */
export async function main([channel = Object.keys(simulatedDapps)[0] ?? '']: string[]): Promise<void> {
  // A plain lookup would also find inherited names such as `constructor`, so only the object's own
  // keys count as channels.
  const load = Object.hasOwn(simulatedDapps, channel) ? simulatedDapps[channel] : undefined;
  if (!load && channel !== CLI) {
    return refuse(`There is no channel "${channel}". There are: ${[...Object.keys(simulatedDapps), CLI].join(', ')}`);
  }
  const worldUrl = await findRunningWorld();
  if (!worldUrl) return refuse('The local back ends are not running. Start them with npm start, in another terminal.');

  const options = { worldUrl, ask: readAnswer };
  if (!load) {
    const login = await playCli(options);
    show(login.link);
    // A failed login is handled here and not thrown, so `stop` still runs. `process.exit()`
    // without a number then keeps the exit code that `refuse` has set.
    await login.loggedIn.then(console.log, (error) => refuse(error.message));
    await login.stop();
    process.exit();
  }
  const dapp = await (await load())(options);
  show(dapp.link);
  try {
    const { accounts, request, disconnect } = await dapp.connected;
    const [from = ''] = accounts;
    console.log(`Connected with ${accounts.join(', ')}`);
    await ask('A signature', () =>
      request({ method: 'personal_sign', params: [toHex('Ahoy from the terminal'), from] }),
    );
    // The value is in wei: 0x2386f26fc10000 is 10^16, and 10^16 / 10^18 is 0.01 ETH.
    const payment = { from, to: testWallets.manyAccounts.addresses[1], value: '0x2386f26fc10000' };
    await ask('A payment of 0.01 ETH', () => request({ method: 'eth_sendTransaction', params: [payment] }));
    await disconnect();
    console.log('Disconnected.');
  } catch (error) {
    refuse(`Not connected: ${(error as Error).message}`);
  } finally {
    await dapp.stop();
  }
  // The clients of some channels keep timers.
  process.exit();
}

function show(link: string): void {
  console.log(`${encodeQR(link, 'term')}\nScan this in the wallet, or paste it into the scanner:\n\n${link}\n`);
}

async function readAnswer(question: string): Promise<string> {
  const terminal = createInterface({ input: process.stdin, output: process.stdout });
  const answer = await terminal.question(question);
  terminal.close();
  // Spaces inside the answer go too, so "12 34" is passed on as "1234".
  return answer.replace(/\s/g, '');
}

/**
 * A refusal is printed and not thrown, so after a refused signature the payment is still asked for
 * and the dapp still disconnects.
 */
async function ask(what: string, request: () => Promise<unknown>): Promise<void> {
  console.log(`${what} is asked for. Answer in the wallet.`);
  try {
    console.log(`It answered ${await request()}`);
  } catch (error) {
    console.log(`It refused: ${(error as Error).message}`);
  }
}

const toHex = (text: string): string => `0x${Buffer.from(text).toString('hex')}`;

function refuse(reason: string): void {
  console.error(reason);
  process.exitCode = 1;
}
