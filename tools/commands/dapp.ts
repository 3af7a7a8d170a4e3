import { playedChannels } from 'local-world/dapps';
import { testWallets } from 'local-world/wallets';
import encodeQR from 'qr';
import { findRunningWorld } from '../lib/world';

/** Plays a dapp on another device against the running `npm start`, over the channel that is named. */
export async function main([channel = Object.keys(playedChannels)[0] ?? '']: string[]): Promise<void> {
  const load = Object.hasOwn(playedChannels, channel) ? playedChannels[channel] : undefined;
  if (!load) return refuse(`There is no channel "${channel}". There are: ${Object.keys(playedChannels).join(', ')}`);
  const worldUrl = await findRunningWorld();
  if (!worldUrl) return refuse('No local world is running. Start it with npm start, in another terminal.');

  const dapp = await (await load())({ worldUrl });
  console.log(
    `${encodeQR(dapp.link, 'term')}\nScan this in the wallet, or paste it into the scanner:\n\n${dapp.link}\n`,
  );
  try {
    const { accounts, request, disconnect } = await dapp.connected;
    const [from = ''] = accounts;
    console.log(`Connected with ${accounts.join(', ')}`);
    await ask('A signature', () =>
      request({ method: 'personal_sign', params: [toHex('Ahoy from the terminal'), from] }),
    );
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
