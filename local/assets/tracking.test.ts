import { setTimeout as wait } from 'node:timers/promises';
import { AccountActivityDataSource, AssetsDataSourceError, isListedToken } from '@nembra/assets-controller';
import { buildEvmCaip19AssetId, type CaipAssetType, type Hex, ZERO_ADDRESS } from '@nembra/primitives';
import { erc20Abi, parseEther, toHex } from 'viem';
import { afterAll, afterEach, beforeAll, describe, expect, it, onTestFinished, vi } from 'vitest';
import { AGGREGATOR, connectToChain, controlWorld, type LocalWorld, startLocalWorld, tokens } from '..';
import { type AssetsOptions, createFreshAccount, POLL_MS, startAssets } from './startAssets';

const ETHER = 'eip155:1/slip44:60';
const DOLLAR = buildEvmCaip19AssetId(tokens.dollar.address, '0x1');
const TICKET = buildEvmCaip19AssetId(tokens.ticket.address, '0x1');
const NEVER_AGAIN = { balancePollingInterval: 600_000 };

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let chain: ReturnType<typeof connectToChain>;
let running: ReturnType<typeof startAssets> | undefined;

beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'instant' });
  control = controlWorld(world.url);
  chain = connectToChain({ worldUrl: world.url, chainId: 1 });
});
afterEach(async () => {
  running?.stop();
  for (const backend of ['accounts', 'prices', 'tokens']) await control.setScenario(backend, 'normal');
  await control.setChainScenario({ scenario: 'normal' });
});
afterAll(() => world.stop());

const soon = <Value>(read: () => Value) => expect.poll(read, { timeout: 15_000, interval: 10 });

/** A wallet whose first account has 2 ether and 7.5 dollars, and whose second has nothing. */
async function start(options: Partial<AssetsOptions> = {}) {
  const [account, other] = [createFreshAccount(), createFreshAccount()];
  await chain.setBalance({ address: account.address, value: parseEther('2') });
  await chain.mint({ token: tokens.dollar.address, to: account.address, amount: 7_500_000n });
  const wallet = startAssets({ worldUrl: world.url, accounts: [account, other], ...options });
  running = wallet;
  return { ...wallet, account, other };
}

async function startAndLoad(options?: Partial<AssetsOptions>) {
  const wallet = await start(options);
  await soon(() => [wallet.amountOf(DOLLAR), wallet.assets.state.assetsPrice[DOLLAR]?.price]).toEqual(['7.5', 1]);
  return wallet;
}

async function sendDollars(from: Hex, amount: bigint) {
  await chain.impersonateAccount({ address: from });
  const token = { address: tokens.dollar.address, abi: erc20Abi } as const;
  const hash = await chain.writeContract({
    ...token,
    account: from,
    functionName: 'transfer',
    args: [AGGREGATOR, amount],
  });
  await chain.waitForTransactionReceipt({ hash });
}

/** Lets running requests end, then expects none for the time of several polls. */
async function expectSilence(list: () => string[]) {
  await vi.waitFor(async () => {
    const before = list().length;
    await wait(15 * POLL_MS);
    expect(list().slice(before)).toEqual([]);
  });
}

describe.each([
  { source: 'the accounts service', accounts: 'normal', soldOut: undefined },
  { source: 'the nodes', accounts: 'empty', soldOut: '0' },
])('read from $source', ({ accounts, soldOut }) => {
  it('balances follow the chain, a received token appears, and a spent one disappears', async () => {
    await control.setScenario('accounts', accounts);
    const { assets, account, amountOf, statusOf } = await startAndLoad();
    expect(statusOf('eip155:1')).toBe('fresh');
    expect(assets.getAccountAssetByID(account.id, ETHER)).toMatchObject({
      fiatValue: 5000,
      metadata: { symbol: 'ETH' },
    });

    await chain.mint({ token: tokens.ticket.address, to: account.address, amount: 3n });
    // With nodes as the source, new tokens are searched only every few minutes: search now.
    if (accounts === 'empty') await assets.getAssets([account], { forceUpdate: true, withDetection: true });
    await soon(() => assets.getAccountAssetByID(account.id, TICKET)).toMatchObject({
      balance: { amount: '3' },
      metadata: { symbol: 'LTICKET', decimals: 0 },
      price: { price: 0, lastUpdated: 0 },
    });

    await sendDollars(account.address, 7_499_999n);
    await soon(() => amountOf(DOLLAR)).toBe('0.000001');
    await sendDollars(account.address, 1n);
    await soon(() => amountOf(DOLLAR)).toBe(soldOut);
  });

  it.each(['down', 'wrong'])('amounts stay, marked as old, while everything is %s', async (scenario) => {
    await control.setScenario('accounts', accounts);
    const { assets, account, amountOf, statusOf } = await startAndLoad();
    const { assetsBalance, assetsPrice } = assets.state;
    for (const backend of ['accounts', 'prices', 'tokens']) await control.setScenario(backend, scenario);
    await control.setChainScenario({ scenario });
    await soon(() => statusOf('eip155:1')).toBe('stale');
    await expect(assets.getAssets([account], { forceUpdate: true })).rejects.toThrow(AssetsDataSourceError);
    expect(assets.state.assetsBalance).toEqual(assetsBalance);
    expect(assets.state.assetsPrice[ETHER]?.price).toBe(assetsPrice[ETHER]?.price);

    // Everything but the node is down.
    await sendDollars(account.address, 500_000n);
    await control.setChainScenario({ scenario: 'normal' });
    await soon(() => [statusOf('eip155:1'), amountOf(DOLLAR)]).toEqual(['fresh', '7']);
  });

  it('makes no request while the wallet is locked or in the background', async () => {
    await control.setScenario('accounts', accounts);
    const { account, other, amountOf, requests, root, ...wallet } = await startAndLoad();
    for (const [pause, left] of [
      [wallet.setUnlocked, '6.5'],
      [wallet.setUiOpen, '5.5'],
    ] as const) {
      pause(false);
      await expectSilence(() => requests);
      const count = requests.length;
      wallet.select(other);
      wallet.enable(['0x1', '0x89']);
      wallet.select(account);
      wallet.enable(['0x1']);
      root.publishAs('TransactionController:transactionConfirmed', {
        chainId: '0x1',
        txParams: { from: account.address },
      });
      await sendDollars(account.address, 1_000_000n);
      expect(requests.slice(count)).toEqual([]);
      pause(true);
      await soon(() => amountOf(DOLLAR)).toBe(left);
    }
  });
});

it('a coin that is spent completely is listed with a zero balance, although the answer leaves it out', async () => {
  const { account, amountOf } = await startAndLoad();
  await sendDollars(account.address, 7_500_000n);
  await chain.setBalance({ address: account.address, value: 0n });
  await soon(() => [amountOf(ETHER), amountOf(DOLLAR)]).toEqual(['0', undefined]);
});

it('a poll without changes leaves the state as it is', async () => {
  const { assets, requests } = await startAndLoad();
  const { assetsBalance, assetsInfo, balanceStatus } = assets.state;
  const count = requests.length;
  await soon(() => requests.slice(count).filter((path) => path.includes('/balances')).length).toBeGreaterThan(3);
  expect(assets.state.assetsBalance).toBe(assetsBalance);
  expect(assets.state.assetsInfo).toBe(assetsInfo);
  expect(assets.state.balanceStatus).toBe(balanceStatus);
});

it('a lock during the first read stops polling, and the next unlock starts it again', async () => {
  let hasLocked = false;
  const { requests, setUnlocked, amountOf, account } = await start({
    fetchFunction(url, init) {
      if (url.includes('/balances') && !hasLocked) setUnlocked(false);
      hasLocked ||= url.includes('/balances');
      return fetch(url, init);
    },
  });
  await soon(() => hasLocked).toBe(true);
  await expectSilence(() => requests);
  setUnlocked(true);
  await soon(() => amountOf(DOLLAR)).toBe('7.5');
  await sendDollars(account.address, 500_000n);
  await soon(() => amountOf(DOLLAR)).toBe('7');
});

it('asks only the nodes as soon as outside services are switched off', async () => {
  const { assets, settings, requests, account, amountOf } = await startAndLoad();
  settings.areServicesOn = false;
  assets.restartTracking();
  await expectSilence(() => requests.filter((path) => !path.startsWith('/chains/')));
  const count = requests.length;
  assets.setSelectedCurrency('eur');
  await sendDollars(account.address, 500_000n);
  await soon(() => amountOf(DOLLAR)).toBe('7');
  expect(requests.slice(count).filter((path) => !path.startsWith('/chains/'))).toEqual([]);
  expect(assets.state.assetsPrice).toEqual({});
});

it.each([{ balance: '9'.repeat(79) }, { assetId: 'dollar' }])(
  'an invalid entry with %j is left out, the others are kept',
  async (fault) => {
    let isSpoilt = false;
    const fetchFunction: typeof fetch = async (url, init) => {
      const response = await fetch(url, init);
      if (!isSpoilt || !String(url).includes('/balances')) return response;
      const { balances } = (await response.json()) as { balances: { assetId: string }[] };
      const isDollar = (assetId: string) => assetId.toLowerCase() === DOLLAR;
      return Response.json({
        balances: balances.map((entry) => (isDollar(entry.assetId) ? { ...entry, ...fault } : entry)),
      });
    };
    const { assets, account, amountOf } = await startAndLoad({ fetchFunction });
    isSpoilt = true;
    await chain.mint({ token: tokens.ticket.address, to: account.address, amount: 3n });
    await soon(() => [amountOf(TICKET), amountOf(DOLLAR), assets.state.staleBalances[account.id]]).toEqual([
      '3',
      '7.5',
      [DOLLAR],
    ]);
  },
);

it('a token described by its contract becomes listed once the service says so', async () => {
  await control.setScenario('tokens', 'down');
  const { assets, account, stop } = await startAndLoad();
  const { state } = assets;
  expect(isListedToken(state.assetsInfo[DOLLAR]!)).toBe(false);
  stop();
  await control.setScenario('tokens', 'normal');
  running = startAssets({ worldUrl: world.url, accounts: [account], state });
  await soon(() => isListedToken(running!.assets.state.assetsInfo[DOLLAR]!)).toBe(true);
});

it('a silent token service is asked again after a pause, and listed tokens stay listed meanwhile', async () => {
  await control.setScenario('tokens', 'down');
  const { assets, requests } = await startAndLoad();
  await expectSilence(() => requests.filter((request) => request.startsWith('/tokens/token/')));
  expect(isListedToken(assets.state.assetsInfo[DOLLAR]!)).toBe(false);
  await control.setScenario('tokens', 'normal');
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  await soon(() => {
    // On a busy machine the answer can miss its time-out; skip the minute until the next request.
    vi.setSystemTime(Date.now() + 60_000);
    return isListedToken(assets.state.assetsInfo[DOLLAR]!);
  }).toBe(true);
});

it('with detection off, received tokens are not added', async () => {
  const { amountOf } = await start({ settings: { isDetectionOn: false } });
  await soon(() => amountOf(ETHER)).toBe('2');
  expect(amountOf(DOLLAR)).toBeUndefined();
});

it.each(['empty', 'wrong', 'down'])(
  'a token is described by its contract when the token service is %s',
  async (scenario) => {
    await control.setScenario('tokens', scenario);
    const { assets } = await startAndLoad();
    expect(assets.state.assetsInfo[DOLLAR]).toEqual({
      type: 'erc20',
      symbol: 'LUSD',
      name: 'Local Dollar',
      decimals: 6,
    });
  },
);

it('asks the accounts service only for the chains that the flags allow, as soon as they change', async () => {
  const wallet = await startAndLoad();
  const asked = (version: string) => wallet.requests.filter((request) => request.includes(`/${version}/multiaccount`));
  expect(asked('v5')).not.toEqual([]);
  const supportQuestions = wallet.requests.filter((request) => request.includes('supportedNetworks')).length;

  wallet.setFlags({ assetsAccountApiBalances: ['0x89', 'eip155:10', 7], assetsAccountApiVersion: 6 });
  wallet.requests.length = 0;
  await sendDollars(wallet.account.address, 500_000n);
  await soon(() => wallet.amountOf(DOLLAR)).toBe('7');
  expect([...asked('v5'), ...asked('v6')]).toEqual([]);

  wallet.setFlags({ assetsAccountApiBalances: ['0x1'], assetsAccountApiVersion: 6 });
  await soon(() => asked('v6').length).toBeGreaterThan(0);
  await sendDollars(wallet.account.address, 1_000_000n);
  await soon(() => wallet.amountOf(DOLLAR)).toBe('6');
  expect(asked('v5')).toEqual([]);
  expect(wallet.requests.filter((request) => request.includes('accounts/v2/supportedNetworks'))).toEqual([]);
  expect(supportQuestions).toBeGreaterThan(0);
});

it('soon asks the accounts service again after a failed first request', async () => {
  await control.setScenario('accounts', 'down');
  // Fake timers would also stop those of the local back ends.
  const setLater = vi.spyOn(globalThis, 'setTimeout');
  onTestFinished(() => void setLater.mockRestore());
  running = startAssets({ worldUrl: world.url, accounts: [createFreshAccount()] });
  const { statusOf, requests } = running;
  await soon(() => statusOf('eip155:1')).toBe('fresh');
  await control.setScenario('accounts', 'normal');
  for (const [work, delayMs] of setLater.mock.calls) if (delayMs === 15_000) work();
  await soon(() => requests.filter((request) => request.includes('/multiaccount/balances'))).not.toEqual([]);
});

it('polls the new account and no longer the old one, also when the switch found everything dead', async () => {
  const { select, account, other, statusOf, amountOf, requests } = await startAndLoad();
  await control.setScenario('accounts', 'down');
  await control.setChainScenario({ scenario: 'down' });
  select(other);
  await soon(() => [statusOf('eip155:1', other), amountOf(ETHER, other)]).toEqual(['stale', '0']);
  await chain.setBalance({ address: other.address, value: parseEther('0.25') });
  await control.setScenario('accounts', 'normal');
  await soon(() => amountOf(ETHER, other)).toBe('0.25');
  await expectSilence(() => requests.filter((request) => request.includes(account.address.slice(2))));
});

it('reads the other accounts only if the user has switched that on, and forgets removed ones', async () => {
  const { other, statusOf, settings, assets, root } = await startAndLoad();
  expect(statusOf('eip155:1', other)).toBeUndefined();
  settings.areAllAccountsRead = true;
  assets.restartTracking();
  await soon(() => statusOf('eip155:1', other)).toBe('fresh');
  root.publishAs('AccountsController:accountRemoved', other.id);
  expect(statusOf('eip155:1', other)).toBeUndefined();
});

it('reads again at once after a payment, on a network that is enabled, and when the phone is back online', async () => {
  const { root, account, amountOf, statusOf, enable } = await startAndLoad(NEVER_AGAIN);
  await expectSilence(() => running?.requests ?? []);
  await sendDollars(account.address, 500_000n);
  const from = `0x${account.address.slice(2).toUpperCase()}`;
  root.publishAs('TransactionController:transactionConfirmed', { chainId: '0x1', txParams: { from } });
  await soon(() => amountOf(DOLLAR)).toBe('7');

  enable(['0x1', '0x89']);
  await soon(() => [statusOf('eip155:137'), amountOf('eip155:137/slip44:966')]).toEqual(['fresh', '0']);

  await expectSilence(() => running?.requests ?? []);
  root.publishAs('ConnectivityController:stateChange', { connectivityStatus: 'offline' });
  expect(statusOf('eip155:1')).toBe('stale');
  root.publishAs('ConnectivityController:stateChange', { connectivityStatus: 'online' });
  await soon(() => statusOf('eip155:1')).toBe('fresh');
});

it('a slow answer from before a payment does not bring the money back', async () => {
  let hold: ((release: () => void) => void) | undefined;
  const { assets, account, amountOf, requests } = await startAndLoad({
    ...NEVER_AGAIN,
    async fetchFunction(url, init) {
      const response = await fetch(url, init);
      if (hold && url.includes('/balances')) await new Promise<void>(hold);
      return response;
    },
  });
  await expectSilence(() => requests);
  const held = new Promise<() => void>((resolve) => {
    hold = resolve;
  });
  const slow = assets.getAssets([account], { forceUpdate: true });
  const release = await held;
  hold = undefined;
  await sendDollars(account.address, 7_500_000n);
  await assets.getAssets([account], { forceUpdate: true });
  release();
  await slow;
  expect(amountOf(DOLLAR)).toBeUndefined();
});

it('retries an unreachable node when the app returns to the foreground', async () => {
  await control.setScenario('accounts', 'empty');
  let isRefusing = false;
  const { networks, statusOf, setUiOpen } = await startAndLoad({
    async fetchFunction(url, init) {
      if (!isRefusing || !url.includes('/chains/')) return fetch(url, init);
      const { id } = JSON.parse(String(init?.body));
      return Response.json({ jsonrpc: '2.0', id, error: { code: -32004, message: 'Not today' } });
    },
  });
  isRefusing = true;
  await networks.lookupNetwork('mainnet');
  expect(networks.state.networksMetadata.mainnet?.status).toBe('unavailable');
  await soon(() => statusOf('eip155:1')).toBe('stale');
  isRefusing = false;
  setUiOpen(false);
  setUiOpen(true);
  await soon(() => statusOf('eip155:1')).toBe('fresh');
});

describe('a network that the user adds', () => {
  const addNetwork = (chainId: number) => {
    const rpcEndpoints = [{ type: 'custom' as const, url: `${world.url}/chains/${chainId}` }];
    const fields = { name: 'Mine', nativeCurrency: 'MINE', blockExplorerUrls: [], defaultRpcEndpointIndex: 0 };
    running?.networks.addNetwork({ ...fields, chainId: toHex(chainId), rpcEndpoints });
    running?.enable(['0x1', toHex(chainId)]);
  };

  it('is read with single calls if it has no multicall contract, and its coin has no price', async () => {
    const { assets, account, amountOf, requests } = await startAndLoad();
    const own = connectToChain({ worldUrl: world.url, chainId: 777 });
    const token = await own.deploy('Token', ['Shell', 'SHELL\u202e', 2]);
    await own.setCode({ address: AGGREGATOR, bytecode: '0x' });
    await own.setBalance({ address: account.address, value: 1n });
    await own.mint({ token, to: account.address, amount: 150n });
    addNetwork(777);
    await soon(() => amountOf(`eip155:777/erc20:${ZERO_ADDRESS}`)).toBe('0.000000000000000001');
    await assets.addCustomAsset(account.id, `eip155:0x309/erc20:${token}`);
    expect(Object.values(assets.getAccountAssetsByScope(account.id, 'eip155:777'))).toMatchObject([
      { metadata: { type: 'native', symbol: 'MINE' } },
      { id: buildEvmCaip19AssetId(token, '0x309'), metadata: { symbol: 'SHELL' }, balance: { amount: '1.5' } },
    ]);
    expect(requests.filter((path) => path.startsWith('/prices') && path.includes('eip155:777'))).toEqual([]);
  });

  it('lists its default token, and no coin if it has none', async () => {
    const dollar = { [`eip155:4217/erc20:0x${'AB'.repeat(20)}`]: { symbol: 'pathUSD', name: 'Dollar', decimals: 6 } };
    const { assets, account } = await startAndLoad({ defaultTrackedAssets: JSON.stringify(dollar) });
    addNetwork(4217);
    await soon(() => Object.values(assets.getAccountAssetsByScope(account.id, 'eip155:4217'))).toMatchObject([
      { metadata: { symbol: 'pathUSD' }, balance: { amount: '0' } },
    ]);
  });
});

describe('a token that the user adds', () => {
  const withoutTickets: AssetsOptions['fetchFunction'] = async (url, init) => {
    const response = await fetch(url, init);
    if (!url.includes('/balances')) return response;
    const { balances } = (await response.json()) as { balances: { assetId: string }[] };
    return Response.json({ balances: balances.filter(({ assetId }) => assetId !== TICKET) });
  };

  it('is read from the node if the accounts service does not know it', async () => {
    const { assets, account, amountOf } = await startAndLoad({ fetchFunction: withoutTickets });
    await chain.mint({ token: tokens.ticket.address, to: account.address, amount: 3n });
    assets.hideAsset(TICKET);
    await assets.addCustomAsset(account.id, `eip155:1/erc20:${tokens.ticket.address}`);
    expect(assets.getAccountAssetByID(account.id, TICKET)?.balance).toEqual({ amount: '3' });
    await assets.addCustomAsset(account.id, TICKET);
    expect(assets.state).toMatchObject({ customAssets: { [account.id]: [TICKET] } });
    expect(assets.state.assetPreferences).toEqual({});
    await chain.mint({ token: tokens.ticket.address, to: account.address, amount: 1n });
    await soon(() => amountOf(TICKET)).toBe('4');
  });

  it('is marked as old while only its node fails, unless the accounts service lists it', async () => {
    const { assets, account, amountOf, statusOf } = await startAndLoad({ fetchFunction: withoutTickets });
    await chain.mint({ token: tokens.ticket.address, to: account.address, amount: 3n });
    for (const assetId of [DOLLAR, TICKET]) await assets.addCustomAsset(account.id, assetId);
    await control.setChainScenario({ scenario: 'down' });
    await soon(() => assets.state.staleBalances[account.id]).toEqual([TICKET]);
    expect([amountOf(TICKET), statusOf('eip155:1')]).toEqual(['3', 'fresh']);
    await control.setChainScenario({ scenario: 'normal' });
    await soon(() => assets.state.staleBalances[account.id]).toEqual([]);
  });

  it('is marked as old when its contract stops answering', async () => {
    await control.setScenario('accounts', 'empty');
    const { assets, account, amountOf } = await startAndLoad();
    const token = await chain.deploy('Token', ['Brief', 'BRIEF', 0]);
    const assetId = buildEvmCaip19AssetId(token, '0x1');
    await chain.mint({ token, to: account.address, amount: 3n });
    await assets.addCustomAsset(account.id, assetId);
    await chain.setCode({ address: token, bytecode: '0xfe' });
    await chain.mine({ blocks: 1 });
    await soon(() => assets.state.staleBalances[account.id]).toEqual([assetId]);
    expect(amountOf(assetId)).toBe('3');
  });

  it('is added and polled although its first read fails, and can be removed without a balance', async () => {
    const { assets, account, amountOf } = await startAndLoad({ fetchFunction: withoutTickets });
    const noContract: CaipAssetType = `eip155:1/erc20:0x${'12'.repeat(20)}`;
    const info = { symbol: 'LTICKET', name: 'Ticket', decimals: 0 };
    await assets.addCustomAsset(account.id, noContract, info);
    assets.removeCustomAsset(account.id, noContract);
    expect([amountOf(noContract), assets.state.customAssets]).toEqual([undefined, {}]);

    await chain.mint({ token: tokens.ticket.address, to: account.address, amount: 3n });
    await control.setScenario('accounts', 'down');
    await control.setChainScenario({ scenario: 'down' });
    await expect(assets.addCustomAsset(account.id, TICKET, info)).rejects.toThrow('middleware failures (1)');
    await control.setScenario('accounts', 'normal');
    await control.setChainScenario({ scenario: 'normal' });
    await soon(() => amountOf(TICKET)).toBe('3');
  });
});

describe('prices', () => {
  it('are never shown in the wrong currency, even when answers arrive late', async () => {
    let held: Promise<void> | undefined;
    let release = () => {};
    const { assets, account } = await startAndLoad({
      fetchFunction: async (url, init) => {
        if (url.includes('vsCurrency=gbp')) await held;
        return fetch(url, init);
      },
    });
    held = new Promise((resolve) => {
      release = resolve;
    });
    assets.setSelectedCurrency('gbp');
    const late = assets.getAssetsPrice([account]);
    expect(assets.state.assetsPrice).toEqual({});
    expect(assets.getExchangeRatesForBridge().currentCurrency).toBe('gbp');
    assets.setSelectedCurrency('eur');
    await soon(() => assets.state.assetsPrice[ETHER]?.price).toBe(2250);
    release();
    expect((await late)[ETHER]).toMatchObject({
      price: 2250,
      usdPrice: 2500,
      currency: 'eur',
      assetPriceType: 'fungible',
    });
  });

  it('from the successful batches are kept, with one common time', async () => {
    await control.setScenario('prices', 'everything');
    const assetIds = Array.from({ length: 120 }, (_, index) =>
      buildEvmCaip19AssetId(toHex(index + 1, { size: 20 }), '0x1'),
    );
    const { assets, account } = await start({
      fetchFunction: async (url, init) =>
        url.includes(encodeURIComponent(assetIds[60]!)) ? new Response('', { status: 500 }) : fetch(url, init),
    });
    await assets.getAssets([account], { dataTypes: ['price'], assetsForPriceUpdate: assetIds });
    const prices = assetIds.flatMap((assetId) => assets.state.assetsPrice[assetId] ?? []);
    expect(prices).toHaveLength(70);
    expect(assets.state.stalePrices).toEqual(assetIds.slice(50, 100));
    expect(new Set(prices.map(({ lastUpdated }) => lastUpdated)).size).toBe(1);
  });

  it.each(['down', 'wrong'])('stay, marked as old, while only their service is %s', async (scenario) => {
    const { assets, account, requests, statusOf } = await startAndLoad(NEVER_AGAIN);
    await expectSilence(() => requests);
    const { assetsPrice } = assets.state;
    await control.setScenario('prices', scenario);
    await assets.getAssets([account], { forceUpdate: true });
    expect(assets.state.stalePrices.toSorted()).toEqual([DOLLAR, ETHER]);
    expect([assets.state.assetsPrice, statusOf('eip155:1')]).toEqual([assetsPrice, 'fresh']);
    await control.setScenario('prices', 'normal');
    await assets.getAssets([account], { forceUpdate: true });
    expect(assets.state.stalePrices).toEqual([]);
  });

  it('are removed when the service no longer has them', async () => {
    const { assets, account, requests } = await startAndLoad(NEVER_AGAIN);
    await expectSilence(() => requests);
    await control.setScenario('prices', 'empty');
    await assets.getAssetsPrice([account], { forceUpdate: true });
    expect(assets.state.assetsPrice).toEqual({});
  });
});

it('answers queries from its state only', async () => {
  const trace = vi.fn();
  const { assets, account } = await startAndLoad({ trace });
  await soon(() => trace.mock.calls).toMatchObject([
    [{ data: { balance_entries: 2, network_count: 1, price_entries: 2 } }],
  ]);
  const otherSpelling = `eip155:0x1/erc20:${tokens.dollar.address}` as const;
  expect(assets.getAccountAssetsByIDs(account.id, [otherSpelling, TICKET])).toEqual({
    [DOLLAR]: expect.objectContaining({ fiatValue: 7.5 }),
  });
  expect(assets.getAccountAssetsByScope(account.id, 'eip155:10')).toEqual({});
  expect(() => assets.getAccountAssetsByScope(account.id, 'mainnet' as never)).toThrow(
    'invalid CAIP-2 scope "mainnet"',
  );
  expect(() => assets.getAccountAssetByID(account.id, 'eip155:1' as never)).toThrow('getAccountAssetByID');
  expect(assets.getStateForTransactionPay()).toMatchObject({
    tokenBalances: { [account.address]: { '0x1': { [tokens.dollar.address]: toHex(7_500_000) } } },
    marketData: { '0x1': { [tokens.dollar.address]: { price: 1 / 2500 } } },
    currencyRates: { ETH: { conversionRate: 2500 } },
  });
  assets.hideAsset(otherSpelling);
  expect(await assets.getAssetsBalance([account])).toEqual({ [account.id]: { [ETHER]: { amount: '2' } } });
  assets.unhideAsset(DOLLAR);
  expect(assets.getAccountAssetByID(account.id, DOLLAR)).toBeDefined();
});

it('forwards pushes for the selected accounts only', async () => {
  const { root, messenger, account, other } = await start();
  const onAssetsUpdate = vi.fn(async () => {});
  const source = new AccountActivityDataSource({ messenger, onAssetsUpdate });
  const updates = [{ asset: { type: ETHER, unit: 'ETH', decimals: 18 }, postBalance: { amount: toHex(10n ** 18n) } }];
  for (const { address } of [other, account]) {
    root.publishAs('AccountActivityService:balanceUpdated', { address, chain: 'eip155:1', updates });
  }
  source.destroy();
  expect(onAssetsUpdate.mock.calls).toMatchObject([
    [{ assetsBalance: { [account.id]: { [ETHER]: { amount: '1' } } } }, { chainIds: ['eip155:1'] }],
  ]);
});
