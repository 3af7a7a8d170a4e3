import { encodeFunctionData, erc20Abi } from 'viem';
import { afterEach, beforeEach, describe, expect, expectTypeOf, it } from 'vitest';
import {
  accountOf,
  connectToChain,
  controlWorld,
  type LocalWorld,
  type Surroundings,
  stablecoins,
  startLocalWorld,
  testWallets,
} from '.';
import { namedPages } from './backends/ipfs/namedPages';
import { createPrices } from './backends/prices';
import { cidOf } from './chain/ipfsContent';
import { pageNames } from './chain/pageNames';

const DAY_SECONDS = 86_400;
const ETHER = 'eip155:1/slip44:60';
const [payer] = testWallets.manyAccounts.addresses;
const [receiver] = testWallets.new.addresses;

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let loaded: Surroundings[];

beforeEach(async () => {
  loaded = [];
  const createProbe = (surroundings: Surroundings) => {
    loaded.push(surroundings);
    return { scenarios: { normal: () => ({}), held: () => ({}) } };
  };
  world = await startLocalWorld({ blocks: 'instant', backends: { probe: async () => createProbe } });
  control = controlWorld(world.url);
});
afterEach(() => world.stop());

async function loadStandIn(): Promise<Surroundings> {
  await fetch(`${world.url}/probe`);
  // Holds a value only after the first request, which creates the probe; later requests find the
  // same entry.
  return loaded[0]!;
}

it('creates a stand-in once, with its first request, and passes it its scenario', async () => {
  await Promise.all([fetch(`${world.url}/control`), fetch(`${world.url}/geolocation`)]);
  expect(loaded).toHaveLength(0);
  // Two first requests at once, which would give two entries if creation were not shared.
  const [inside] = await Promise.all([loadStandIn(), loadStandIn()]);
  await control.setScenario('probe', 'held');
  expect([loaded.length, inside.scenarioOf('probe')]).toEqual([1, 'held']);
});

describe('a command', () => {
  it('changes the answers of its stand-in', async () => {
    // Gives the instance that the server itself uses: a price set by command, 1234, is read both
    // from the HTTP answer and from this object.
    const prices = (await loadStandIn()).use(createPrices);
    await control.run('prices', 'setPrice', { symbol: 'ETH', dollars: 1234 });
    const spot = await (await fetch(`${world.url}/prices/v3/spot-prices?assetIds=${ETHER}`)).json();
    expect([spot[ETHER].price, prices.dollarsOf(ETHER)]).toEqual([1234, 1234]);
  });

  it('is refused by the types and by the server when its input is wrong', async () => {
    // @ts-expect-error The price is a number.
    await expect(control.run('prices', 'setPrice', { symbol: 'ETH', dollars: '1' })).rejects.toThrow('Expected number');
    // @ts-expect-error There is no such command.
    await expect(control.run('prices', 'toString', {})).rejects.toThrow('only [setPrice]');
    await expect(control.run('world', 'fund', { address: 'nobody' })).rejects.toThrow('Give the address');
  });
});

it('sends transactions with a stand-in’s own key, many at once, also after a refused one', async () => {
  const inside = await loadStandIn();
  const pay = (value: bigint) => inside.sendAs('solver', { chainId: 42161, to: receiver, value });
  const data = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [receiver, 1n] });
  // Sent first and not awaited yet, so the payments follow right behind a transaction that fails;
  // its failure must not stop theirs.
  const refused = inside.sendAs('solver', { chainId: 42161, to: stablecoins.arbitrumUsdc.address, data });
  const paid = Promise.all([1n, 2n, 4n, 8n, 16n].map(pay));
  await expect(refused).rejects.toThrow('balance too small');

  await control.setChainScenario({ network: '42161', scenario: 'down' });
  const chain = inside.chain(42161);
  for (const hash of await paid) {
    const receipt = await chain.waitForTransactionReceipt({ hash });
    expect(receipt).toMatchObject({ status: 'success', from: accountOf('solver').address.toLowerCase() });
  }
  // 1 + 2 + 4 + 8 + 16 = 31. Each amount is another power of two, so a lost payment would show in
  // the sum.
  expect(await chain.getBalance({ address: receiver })).toBe(31n);
});

it('reports each block once and in order: earlier ones, those of later chains, those after a snapshot', async () => {
  const pay = (chainId: number, value: bigint) =>
    connectToChain({ worldUrl: world.url, chainId }).sendTransactionSync({ account: payer, to: receiver, value });
  // Mined before the follower exists, yet expected first in the list.
  await pay(1, 1n);
  const inside = await loadStandIn();
  const seen: string[] = [];
  inside.followBlocks(({ chainId, block, receipts }) => {
    seen.push(...block.transactions.map(({ value }, index) => `${value} on ${chainId}: ${receipts[index]?.status}`));
  });
  const snapshot = await inside.chain(1).snapshot();
  await pay(1, 2n);
  // Waits for the report of the second payment, so that the revert cannot remove its block before
  // the follower has read it.
  await expect.poll(() => seen).toHaveLength(2);
  await pay(56, 3n);
  await expect.poll(() => seen).toHaveLength(3);
  // Undoes payment 2, so the block of payment 4 takes a number that was already reported; it still
  // has to be seen as new.
  await inside.chain(1).revert({ id: snapshot });
  await pay(1, 4n);
  await expect.poll(() => seen).toEqual(['1 on 1', '2 on 1', '3 on 56', '4 on 1'].map((text) => `${text}: success`));
  expect(inside.hasChainStarted(10)).toBe(false);
});

it('moves the clock for stand-ins, their timers, and the chains that run or start later', async () => {
  const inside = await loadStandIn();
  // Adding 0.5 before rounding down gives the nearest day: 2.9999 days become 3, so the seconds
  // that the test takes do not matter.
  const daysAhead = (ms: number) => Math.floor((ms - Date.now()) / DAY_SECONDS / 1000 + 0.5);
  const daysOfChain = async (chainId: number) =>
    daysAhead(Number((await inside.chain(chainId).getBlock()).timestamp) * 1000);
  // Reading chain 56 also starts it, so it is running when the clock moves; chain 137 is first
  // read after the move.
  expect(await daysOfChain(56)).toBe(0);

  const ran: string[] = [];
  const inDays = (days: number) => days * DAY_SECONDS * 1000;
  // Due on day 2 but reports day 3: the chain has already moved the whole way when the callback
  // reads it.
  inside.after(inDays(2), async () => ran.push(`second, on day ${await daysOfChain(56)}`));
  // A jump over three days gives one daily call, not three, and the next jump gives one more.
  inside.every(inDays(1), () => ran.push('daily'));
  inside.after(inDays(9), () => ran.push('late'));
  // `after` returns its own cancel function, called here at once.
  inside.after(inDays(1), () => ran.push('called off'))();
  await new Promise((resolve) => inside.after(1, () => resolve(ran.push('by itself'))));
  await control.run('world', 'moveClock', { seconds: 3 * DAY_SECONDS });
  expect(ran).toEqual(['by itself', 'daily', 'second, on day 3']);
  expect([daysAhead(inside.now()), await daysOfChain(137)]).toEqual([3, 3]);

  await control.run('world', 'moveClock', { seconds: DAY_SECONDS });
  expect(ran.slice(3)).toEqual(['daily']);
});

it('serves files and folders by their real CIDs', async () => {
  // The well-known CIDs of an empty file and an empty folder.
  expect(cidOf('')).toBe('bafkreihdwdcefgh4dqkjv67uzcmw7ojee6xedzdetojuzjevtenxquvyku');
  expect(cidOf({})).toBe('bafybeiczsscdsbs7ffqz55asqdf3smv6klcw3gofszvwlyarci47bgf354');
  expect(cidOf(namedPages['lighthouse.eth'])).toBe(pageNames['lighthouse.eth'].id);
  const cid = await control.run('ipfs', 'add', { content: { 'index.html': 'Home', '1.json': '{}' } });
  expectTypeOf(cid).toBeString();
  const read = async (path: string) => {
    const response = await fetch(`${world.url}/ipfs/${path}`);
    return response.ok ? [response.headers.get('content-type'), await response.text()] : response.status;
  };
  // The folder gives its index page, a path below a file gives 404, and so does constructor, a
  // name that plain objects inherit.
  expect(await Promise.all([`${cid}/`, `${cid}/1.json`, `${cid}/1.json/more`, `${cid}/constructor`].map(read))).toEqual(
    [['text/html; charset=utf-8', 'Home'], ['application/json', '{}'], 404, 404],
  );
});
