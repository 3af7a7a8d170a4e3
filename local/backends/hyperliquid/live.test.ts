import { TerminalListItemSchema, TerminalSnapshotSchema } from '@nembra/perps-controller';
import { ExchangeClient, HttpTransport, InfoClient, SubscriptionClient, WebSocketTransport } from '@nktkas/hyperliquid';
import * as v from 'valibot';
import { encodeFunctionData, erc20Abi, type Hex, parseEther } from 'viem';
import { generatePrivateKey, privateKeyToAccount } from 'viem/accounts';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { connectToChain, controlWorld, type LocalWorld, startLocalWorld, testWallets } from '../..';
import { perpsBridges } from '../../chain/perpsBridges';
import { issueToken } from '../authentication/tokens';

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let transport: WebSocketTransport;
beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'instant' });
  control = controlWorld(world.url);
  transport = new WebSocketTransport({
    url: `${world.url.replace('http', 'ws')}/hyperliquid/mainnet/ws`,
    reconnect: { reconnectionDelay: 20 },
  });
});
afterAll(async () => {
  transport.close();
  await world.stop();
});
afterEach(() => control.setScenario('hyperliquid', 'normal'));

const countSubscriptions = () => control.run('hyperliquid', 'countSubscriptions', {});

function createTrader(network: 'mainnet' | 'testnet' = 'mainnet') {
  const wallet = privateKeyToAccount(generatePrivateKey());
  const apiUrl = `${world.url}/hyperliquid/${network}`;
  const http = new HttpTransport({ apiUrl, isTestnet: network === 'testnet' });
  return {
    user: wallet.address,
    info: new InfoClient({ transport: http }),
    exchange: new ExchangeClient({ transport: http, wallet }),
  };
}

it('sends each channel its present state and its changes, also after a reconnect', async () => {
  const { user, exchange } = createTrader();
  await control.run('hyperliquid', 'credit', { wallet: user, dollars: '1000' });
  const client = new SubscriptionClient({ transport });
  const heard = new Map<string, unknown[]>();
  const listen = (name: string) => {
    heard.set(name, []);
    return (event: unknown) => void heard.get(name)?.push(event);
  };
  const newest = (name: string) => heard.get(name)?.at(-1);
  const handles = await Promise.all([
    client.clearinghouseState({ user }, listen('state')),
    client.clearinghouseState({ user, dex: 'xyz' }, listen('state of xyz')),
    client.openOrders({ user }, listen('orders')),
    client.userFills({ user }, listen('fills')),
    client.spotState({ user }, listen('spot')),
    client.webData3({ user }, listen('web')),
    client.assetCtxs(listen('contexts')),
    client.allMids({ dex: 'xyz' }, listen('mids')),
    client.activeAssetCtx({ coin: 'ETH' }, listen('context')),
    client.bbo({ coin: 'ETH' }, listen('top')),
    client.l2Book({ coin: 'ETH', nSigFigs: 4 }, listen('book')),
    client.candle({ coin: 'ETH', interval: '1m' }, listen('candle')),
  ]);
  await vi.waitFor(() => expect([...heard.values()].every(({ length }) => length > 0)).toBe(true));
  expect(newest('fills')).toMatchObject({ isSnapshot: true, fills: [] });
  expect(await countSubscriptions()).toBe(handles.length);

  const order = { a: 1, b: true, p: '2700', s: '1', r: false, t: { limit: { tif: 'FrontendMarket' as const } } };
  await exchange.order({ orders: [order], grouping: 'na' });
  await vi.waitFor(() => {
    expect(newest('fills')).toMatchObject({ fills: [{ dir: 'Open Long' }] });
    expect(newest('fills')).not.toHaveProperty('isSnapshot');
    expect(newest('state')).toMatchObject({ clearinghouseState: { assetPositions: [{}] } });
  });

  await control.run('world', 'dropSockets', { of: 'hyperliquid' });
  await vi.waitFor(async () => expect(await countSubscriptions()).toBe(handles.length), 30_000);
  await control.run('hyperliquid', 'setPrice', { coin: 'ETH', price: 2600 });
  await vi.waitFor(() => {
    expect(newest('top')).toMatchObject({ bbo: [{ px: '2599.8' }, { px: '2600.2' }] });
    expect(newest('candle')).toMatchObject({ c: '2600.0' });
  });
  await Promise.all(handles.map((handle) => handle.unsubscribe()));
  expect(await countSubscriptions()).toBe(0);
});

it('answers HTTP requests over the web socket too', async () => {
  const { user } = createTrader();
  const info = new InfoClient({ transport });
  expect(await info.userAbstraction({ user })).toBe('default');
  expect(await info.userToMultiSigSigners({ user })).toBeNull();
  await control.run('hyperliquid', 'failDex', { dex: 'alt', isFailing: true });
  await expect(info.meta({ dex: 'alt' })).rejects.toThrow('is down');
  await control.run('hyperliquid', 'failDex', { dex: 'alt', isFailing: false });
});

it.each(['mainnet', 'testnet'] as const)(
  'takes dollars in and pays them out, less one, on the chain of the %s',
  async (network) => {
    const { chainId, token, address: bridge } = perpsBridges[network];
    const { user, info, exchange } = createTrader(network);
    const chain = connectToChain({ worldUrl: world.url, chainId });
    await chain.mint({ token: token.address, to: user, amount: 100_000_000n });
    await chain.setBalance({ address: user, value: parseEther('1') });
    await chain.impersonateAccount({ address: user });
    const pay = async (amount: bigint) => {
      const data: Hex = encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [bridge, amount] });
      const hash = await chain.sendTransaction({ account: user, to: token.address, data });
      await chain.waitForTransactionReceipt({ hash });
    };
    const balance = async () => (await info.clearinghouseState({ user })).withdrawable;
    // The second deposit is below the minimum and lost.
    await pay(50_000_001n);
    await pay(4_999_999n);
    await pay(5_000_000n);
    await vi.waitFor(async () => expect(await balance()).toBe('55.000001'), 30_000);

    const held = () =>
      chain.readContract({ abi: erc20Abi, address: token.address, functionName: 'balanceOf', args: [user] });
    const before = await held();
    await control.setScenario('hyperliquid', 'held');
    await exchange.withdraw3({ destination: user, amount: '20.5' });
    expect([await balance(), await held()]).toEqual(['34.500001', before]);
    await control.setScenario('hyperliquid', 'normal');
    await vi.waitFor(async () => expect(await held()).toBe(before + 19_500_000n), 30_000);
    await expect(exchange.withdraw3({ destination: user, amount: '34.500002' })).rejects.toThrow(
      'Insufficient balance',
    );
    const ledger = await info.userNonFundingLedgerUpdates({ user });
    expect(ledger.map(({ delta }) => delta)).toMatchObject([
      { type: 'deposit', usdc: '50.000001' },
      { type: 'deposit', usdc: '5.0' },
      { type: 'withdraw', usdc: '19.5', fee: '1.0' },
    ]);
  },
);

it('has an account for the ready wallet, and funds others with perps and on-chain dollars', async () => {
  const { user, info } = createTrader();
  const [wallet] = testWallets.funded.addresses;
  await control.run('world', 'fund', { address: user });
  for (const address of [wallet!, user]) {
    expect((await info.clearinghouseState({ user: address })).withdrawable).toBe('1000.0');
  }
});

it('is described by the terminal, and its trades are reported to the data lake with a token', async () => {
  const read = async (path: string) => (await fetch(`${world.url}/perps-terminal${path}`)).json();
  const items = v.parse(v.array(TerminalListItemSchema), await read('/v1/perpetuals'));
  const { markets } = v.parse(TerminalSnapshotSchema, await read('/v2/perpetuals'));
  expect(markets).toHaveLength(items.filter(({ isDelisted }) => !isDelisted).length);
  expect(markets.find(({ symbol }) => symbol === 'xyz:GOLD')).toMatchObject({ dex: 'xyz', category: 'commodity' });

  const report = { action: 'open', symbol: 'ETH', isTestnet: false };
  const send = (headers: Record<string, string>) =>
    fetch(`${world.url}/perps-data-lake/api/v1/orders`, { method: 'POST', body: JSON.stringify(report), headers });
  expect((await send({})).status).toBe(401);
  const token = await issueToken('someone', 'access', 60);
  expect((await send({ authorization: `Bearer ${token}` })).status).toBe(204);
  expect(await control.run('perps-data-lake', 'readReports', {})).toEqual([{ ...report, profile: 'someone' }]);
});
