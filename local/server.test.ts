/*
 * Checks a local world from outside: its back ends, its chains, and the command that starts it.
 * The tests share one world, started before them and stopped at the end, and change it through the
 * control client, so a test that switches a scenario has to switch it back where later ones use
 * the same service. Calls go over real HTTP, with one helper for JSON-RPC and one that reports
 * whether an address answers at all. The command runs as a child process, because its end is what
 * is tested.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createInterface } from 'node:readline';
import { fileURLToPath } from 'node:url';
import { parseEther } from 'viem';
import { mnemonicToAccount } from 'viem/accounts';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { connectToChain, controlWorld, type LocalWorld, startLocalWorld, testWallets } from '.';

const FLAGS = '/flags?client=mobile&distribution=main&environment=prod';

/** Starts the command through its runner, like a user. */
const CALLER = `require('node:child_process')
  .spawn('node_modules/.bin/tsx', process.argv.slice(1), { stdio: 'inherit' })`;

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
beforeAll(async () => {
  world = await startLocalWorld();
  control = controlWorld(world.url);
});
afterAll(() => world.stop());

describe('back ends', () => {
  it.each([
    { path: FLAGS, expected: { assetsUnifyState: { enabled: true } } },
    { path: '/geolocation', expected: { country: 'US', region: 'NY' } },
    { path: '/chain-list/chains.json', expected: { 0: { chainId: 1, slip44: 60 }, length: 10 } },
  ])('$path answers', async ({ path, expected }) => {
    const response = await fetch(`${world.url}${path}`);
    expect(response.headers.get('access-control-allow-origin')).toBe('*');
    expect(await response.json()).toMatchObject(expected);
  });

  it('can switch the scenario of one stand-in without affecting the others', async () => {
    const url = `${world.url}${FLAGS}`;
    await control.setScenario('flags', 'empty');
    expect(await (await fetch(url)).json()).toEqual({});
    await control.setScenario('flags', 'failing');
    expect((await fetch(url)).status).toBe(503);
    expect((await fetch(`${world.url}/geolocation`)).status).toBe(200);
    // Down breaks the fetch itself, unlike failing, which answers with 503; silent, further on,
    // keeps the request open, so the caller's own timeout of 300 ms has to end it.
    await control.setScenario('flags', 'down');
    await expect(fetch(url)).rejects.toThrow();
    await control.setScenario('flags', 'silent');
    await expect(fetch(url, { signal: AbortSignal.timeout(300) })).rejects.toThrow('timeout');
    await control.setScenario('flags', 'normal');
    expect((await fetch(url)).status).toBe(200);
    await expect(control.setScenario('flags', 'sleepy')).rejects.toThrow('only normal, empty, wrong');
  });

  it('serves the flags of a scenario, and single overrides until they are cleared', async () => {
    const read = async () => (await fetch(`${world.url}${FLAGS}`)).json();
    const usual = await read();
    // An override without a value withdraws its flag, so the expected answer is built from the
    // usual one without it.
    const { eip7702: _withdrawn, ...others } = usual;
    await control.run('flags', 'override', { flag: 'newFlag', value: { enabled: true } });
    await control.run('flags', 'override', { flag: 'eip7702' });
    await control.setScenario('flags', 'no-failover');
    expect(await read()).toEqual({ ...others, walletFrameworkRpcFailoverEnabled: false, newFlag: { enabled: true } });
    await control.setScenario('flags', 'normal');
    await control.run('flags', 'forgetOverrides', {});
    expect(await read()).toEqual(usual);
  });

  it('records the requests of the wallet', async () => {
    const event = { event: 'Wallet Opened', properties: { count: 1 } };
    await fetch(`${world.url}/analytics`, { method: 'POST', body: JSON.stringify(event) });
    // The path is / because the first segment, analytics, has named the service and is taken off.
    expect(await control.readRequests('analytics')).toMatchObject([{ method: 'POST', path: '/', body: event }]);
    await control.forgetRequests('analytics');
    expect(await control.readRequests('analytics')).toEqual([]);
  });
});

describe('chains', () => {
  it('has each chain id under its number and under the name of its network', async () => {
    // 0xe708 is 59144, so both spellings reach the same chain.
    expect(await ask('/chains/tivra-mainnet/v3/any-key', 'eth_chainId')).toMatchObject({ result: '0xe708' });
    expect(await ask('/chains/59144', 'eth_chainId')).toMatchObject({ result: '0xe708' });
    expect(await ask('/chains/nowhere/v3/any-key', 'eth_chainId')).toHaveProperty('error');
  });

  it('can take the node provider down while the chains keep running', async () => {
    // The path with a network name stands for the node provider, the one with a number for the
    // chain itself, which a provider outage leaves alone.
    const throughProvider = () => ask('/chains/mainnet/v3/any-key', 'eth_chainId');
    await control.setChainScenario({ scenario: 'down' });
    await expect(throughProvider()).rejects.toThrow();
    expect(await ask('/chains/1', 'eth_chainId')).toMatchObject({ result: '0x1' });

    await control.setChainScenario({ scenario: 'normal' });
    expect(await throughProvider()).toMatchObject({ result: '0x1' });

    await control.setChainScenario({ network: '1', scenario: 'silent' });
    // The catch comes with the call, since the test moves on without this request and a later
    // failure would be an unhandled rejection.
    const unanswered = throughProvider().catch(() => 'no answer');
    expect(await ask('/chains/base-mainnet/v3/any-key', 'eth_chainId')).toMatchObject({ result: '0x2105' });
    // A race takes the first settled entry in order, so the plain string wins only while the
    // request is still open.
    expect(await Promise.race([unanswered, 'still waiting'])).toBe('still waiting');
    await control.setChainScenario({ network: '1', scenario: 'normal' });
  });

  it('keeps a payment pending for a moment, and reverts it with a snapshot', async () => {
    const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
    const [to] = testWallets.new.addresses;
    // Taken before the payment, so that the revert further down brings the receiver back to 0.
    const snapshot = await chain.snapshot();
    const account = mnemonicToAccount(testWallets.funded.recoveryPhrase);
    const hash = await chain.sendTransaction({ account, to, value: parseEther('1') });
    // Null means that no block holds the payment yet, so this has to be read before the receipt is
    // awaited.
    expect((await chain.getTransaction({ hash })).blockNumber).toBeNull();
    expect(await chain.waitForTransactionReceipt({ hash })).toMatchObject({ status: 'success' });
    expect(await chain.getBalance({ address: to })).toBe(parseEther('1'));

    await chain.revert({ id: snapshot });
    expect(await chain.getBalance({ address: to })).toBe(0n);
  });

  it('can mine on request only', async () => {
    const chain = connectToChain({ worldUrl: world.url, chainId: 10 });
    const [from, to] = testWallets.manyAccounts.addresses;
    await control.setBlocks({ chainId: 10, blocks: 'manual' });
    const hash = await chain.sendTransaction({ account: from, to, value: 1n });
    // Gives the chain time to mine by itself, which it must not do. Without the wait a pending
    // payment would prove nothing, as a paced chain also holds one for a moment.
    await new Promise((resolve) => setTimeout(resolve, 1200));
    expect((await chain.getTransaction({ hash })).blockNumber).toBeNull();
    await chain.mine({ blocks: 1 });
    expect((await chain.getTransaction({ hash })).blockNumber).not.toBeNull();
  });

  it('can run twice, with separate balances', async () => {
    const other = await startLocalWorld({ blocks: 'instant' });
    try {
      const [address] = testWallets.new.addresses;
      const here = connectToChain({ worldUrl: world.url, chainId: 56 });
      const there = connectToChain({ worldUrl: other.url, chainId: 56 });
      await there.setBalance({ address, value: 5n });
      // The same address on the same chain id reads 0 in one world and 5 in the other, so the two
      // share no node.
      expect([await here.getBalance({ address }), await there.getBalance({ address })]).toEqual([0n, 5n]);
    } finally {
      await other.stop();
    }
  });
});

describe('the command', () => {
  // The last case kills a caller that has started the command as its own child, so the command
  // gets no signal itself and has to notice the loss.
  it.each([
    { end: 'told to stop', runner: ['--import', 'tsx'], signal: 'SIGTERM' },
    { end: 'killed hard', runner: ['--import', 'tsx'], signal: 'SIGKILL' },
    { end: 'left by a caller that was killed hard', runner: ['-e', CALLER], signal: 'SIGKILL' },
  ] as const)('leaves no node behind when it is $end', async ({ runner, signal }) => {
    const command = fileURLToPath(new URL('./main.ts', import.meta.url));
    // Port 0 takes a free port, so these runs do not collide with the shared world; the first line
    // of output then tells which one it is.
    const child = spawn(process.execPath, [...runner, command, '--port', '0'], {
      stdio: ['ignore', 'pipe', 'inherit'],
    });
    const [line] = await once(createInterface({ input: child.stdout }), 'line');
    const url = /http:\S+/.exec(line)?.[0];
    // Starts a node for chain 1; without this request there would be none to leave behind.
    await ask('/chains/1', 'eth_chainId', url);
    const { chains } = await (await fetch(`${url}/control`)).json();

    child.kill(signal);
    await once(child, 'exit');
    // The node may outlive the command briefly, so this polls instead of checking once.
    await expect.poll(() => isAnswering(chains.nodes[1])).toBe(false);
    expect(await isAnswering(url ?? '')).toBe(false);
  });

  it('reports that a port is in use', async () => {
    const port = Number(new URL(world.url).port);
    await expect(startLocalWorld({ port })).rejects.toThrow(`Port ${port} is in use`);
  });
});

/**
 * Sends one JSON-RPC request without parameters. A broken connection rejects, which is how the
 * tests detect an outage, while an error of the chain comes back as a normal answer.
 */
async function ask(path: string, method: string, url = world.url) {
  const response = await fetch(`${url}${path}`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ jsonrpc: '2.0', id: 1, method, params: [] }),
  });
  return await response.json();
}

/**
 * An HTTP error also counts as an answer: only a failed fetch gives false.
 */
async function isAnswering(url: string): Promise<boolean> {
  return await fetch(url).then(
    () => true,
    () => false,
  );
}
