import type { TransactionMeta } from '@nembra/transaction-controller';
import { RelayClient } from '@polymarket/builder-relayer-client';
import { connectToChain, controlWorld, type LocalWorld, polymarketContracts, startLocalWorld } from 'local-world';
import { createWalletClient, encodeFunctionData, erc20Abi, type Hex, http } from 'viem';
import { polygon } from 'viem/chains';
import { afterAll, afterEach, beforeAll, describe, expect, it, vi } from 'vitest';
import { NothingToClaimError } from '../errors';
import { resolvePredictFeatureFlags } from '../flags';
import { Side } from '../types/account';
import type { PredictSigner } from '../types/signer';
import { encodeErc1155Transfer } from './chain';
import { runDepositWalletBatch } from './depositWallet';
import { resolveDepositWalletAddress } from './depositWalletAddress';
import { PolymarketProvider } from './PolymarketProvider';
import { setPolymarketPlatform } from './platform';
import { buildUnwrapCalls } from './ramps';
import { computeProxyAddress, getDeployProxyWalletTransaction } from './safe';
import { createTestOwner } from './testOwner';
import type { LateOrder, UnsettledOrder } from './unsettledOrders';

const { pusd, usdce } = polymarketContracts;
const DOLLAR = 1_000_000n;

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let chain: ReturnType<typeof connectToChain>;
beforeAll(async () => {
  world = await startLocalWorld({ blocks: 'instant' });
  control = controlWorld(world.url);
  chain = connectToChain({ worldUrl: world.url, chainId: 137 });
  await vi.waitFor(() => chain.getBlockNumber(), 60_000);
  const venue = `${world.url}/polymarket`;
  setPolymarketPlatform({
    endpoints: {
      GAMMA_API_ENDPOINT: `${venue}/gamma`,
      CLOB_ENDPOINT: `${venue}/clob`,
      CLOB_RELAYER: `${venue}/relayer-proxy`,
      DATA_API_ENDPOINT: `${venue}/data`,
    } as never,
    isAllowed: () => true,
    reportError: () => undefined,
    builderCode: `0x${'b1'.repeat(32)}`,
    askPolygon: (method, params) => chain.request({ method, params } as never),
  });
});
afterEach(async () => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  await control.setScenario('polymarket', 'normal');
});
afterAll(() => world.stop());

function createOwner() {
  const { account, signer } = createTestOwner();
  const localPolygon = { ...polygon, rpcUrls: { default: { http: [`${world.url}/chains/137`] } } };
  const client = createWalletClient({ account, chain: localPolygon, transport: http() });
  const kept = new Map<string, UnsettledOrder>();
  const lateOrders: LateOrder[] = [];
  /** A new provider only has what is on the disk. */
  const start = () =>
    new PolymarketProvider({
      getFeatureFlags: () => resolvePredictFeatureFlags({}),
      unsettledOrders: {
        read: (owner) => kept.get(owner.toLowerCase()),
        async write(owner, order) {
          if (order) kept.set(owner.toLowerCase(), JSON.parse(JSON.stringify(order)));
          else kept.delete(owner.toLowerCase());
        },
      },
      onLateOrder: (order) => lateOrders.push(order),
    });
  return { signer, client, provider: start(), start, kept, lateOrders, localPolygon };
}

const moneyOf = (token: Hex, owner: Hex) =>
  chain.readContract({ address: token, abi: erc20Abi, functionName: 'balanceOf', args: [owner] });

const payOutTo = (recipient: Hex, dollars: bigint) =>
  encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [recipient, dollars * DOLLAR] });

async function findToken(provider: PolymarketProvider, marketId: string) {
  const { outcomes } = await provider.getMarketDetails({ marketId });
  return { marketId, outcomeId: outcomes[0]!.id, outcomeTokenId: outcomes[0]!.tokens[0]!.id };
}

/** Deploys a Safe wallet that has never traded. */
async function deploySafe(signer: PredictSigner, client: ReturnType<typeof createOwner>['client']): Promise<Hex> {
  await chain.setBalance({ address: signer.address, value: 10n ** 18n });
  const { params } = await getDeployProxyWalletTransaction({ signer });
  await chain.waitForTransactionReceipt({ hash: await client.sendTransaction(params) });
  const safe = computeProxyAddress(signer.address);
  await vi.waitFor(async () => expect(await chain.getCode({ address: safe })).toBeDefined());
  return safe;
}

async function createTrader(dollars: bigint, marketId = '20003') {
  const owner = createOwner();
  const { address } = await owner.provider.getAccountState({ ownerAddress: owner.signer.address });
  await chain.mint({ token: pusd, to: address, amount: dollars * DOLLAR });
  const token = await findToken(owner.provider, marketId);
  if (marketId === '20003') await control.run('polymarket', 'setPrice', { market: token.outcomeTokenId, price: 0.49 });
  const buy = async (size: number) => {
    const { signer, provider } = owner;
    const preview = await provider.previewOrder({ ...token, side: Side.BUY, size, signer });
    return provider.placeOrder({ signer, preview });
  };
  return { ...owner, address, token, buy };
}

/** Intercepts requests to the venue: a returned response is used, undefined lets the request through. */
function interfere(
  answer: (body: string, send: () => Promise<Response>, url: string) => Response | Promise<Response> | undefined,
): void {
  const send = globalThis.fetch;
  vi.stubGlobal(
    'fetch',
    async (url: string, init?: RequestInit) =>
      answer(String(init?.body), () => send(url, { ...init, signal: null }), String(url)) ?? send(url, init),
  );
}

it.each([
  { kind: 'with a fee of its own', marketId: '20101' },
  { kind: 'with a fine tick', marketId: '20103' },
  { kind: 'that is one of many outcomes', marketId: '20004' },
])('buys as much as the balance covers in a market $kind, and sells it all', async ({ marketId }) => {
  const { signer, provider, token } = await createTrader(20n, marketId);
  const balanceOf = () => provider.getBalance({ address: signer.address });
  const dearest = await provider.previewMaxBuyOrder({ ...token, availableBalance: await balanceOf(), signer });
  const { fees, maxAmountSpent } = dearest!;
  const bought = await provider.placeOrder({ signer, preview: dearest! });
  expect(bought.spentAmount).toBe(maxAmountSpent);
  const left = await balanceOf();
  expect(left).toBeGreaterThanOrEqual(20 - maxAmountSpent - fees!.marketFee - 1e-6);
  const readTotal = async (type: 'buy' | 'sell') => {
    const { address } = signer;
    const activity = await vi.waitFor(
      async () => (await provider.getActivity({ address })).find(({ entry }) => entry.type === type) ?? expect.fail(),
    );
    return provider.getTradeTotal({ address, activity });
  };
  expect(await readTotal('buy')).toBeCloseTo(20 - left, 6);

  const preview = await provider.previewOrder({ ...token, side: Side.SELL, size: bought.receivedAmount, signer });
  const sold = await provider.placeOrder({ signer, preview });
  expect(bought.receivedAmount - sold.spentAmount).toBeLessThan(0.01);
  expect(await balanceOf()).toBeGreaterThan(15);
  expect(await readTotal('sell')).toBeCloseTo((await balanceOf()) - left, 6);
});

it('computes the same wallet address as the venue’s own client, with and without a beacon', async () => {
  const [older, newer] = [createOwner(), createOwner()];
  const derive = ({ client, localPolygon }: ReturnType<typeof createOwner>) =>
    new RelayClient(`${world.url}/polymarket/relayer`, 137, client, undefined, undefined, {
      chain: localPolygon,
    }).deriveDepositWalletAddress();
  const resolve = ({ signer }: ReturnType<typeof createOwner>) =>
    resolveDepositWalletAddress({ ownerAddress: signer.address });
  const before = await resolve(older);
  expect(before).toBe(await derive(older));
  const protocol = { collateral: { tradingToken: pusd, legacyUsdceToken: usdce } } as never;
  const ready = { ownerAddress: older.signer.address, depositWalletAddress: before, getSigner: () => older.signer };
  await older.provider.ensureDepositWalletReady({ ...ready, protocol });
  await control.run('polymarket', 'useBeacon', { isUsed: true });
  try {
    expect(await resolve(older)).toBe(before);
    expect(await resolve(newer)).toBe(await derive(newer));
  } finally {
    await control.run('polymarket', 'useBeacon', { isUsed: false });
  }
});

it('spends and withdraws the money of a Safe wallet that has never traded', async () => {
  const { signer, client, provider, address, buy } = await createTrader(0n);
  const safe = await deploySafe(signer, client);
  await chain.mint({ token: usdce, to: safe, amount: 30n * DOLLAR });
  await chain.mint({ token: pusd, to: safe, amount: 20n * DOLLAR });
  expect(await provider.getBalance({ address: signer.address })).toBe(50);
  expect(await buy(40)).toMatchObject({ spentAmount: 40 });

  await chain.mint({ token: usdce, to: safe, amount: 5n * DOLLAR });
  expect(await provider.getBalance({ address: signer.address })).toBe(15);
  await provider.publishWithdraw({ callData: payOutTo(signer.address, 15n), signer });
  expect(await moneyOf(usdce, signer.address)).toBe(15n * DOLLAR);
  expect(await moneyOf(pusd, address)).toBe(0n);
});

it('spends and withdraws the money of a deposit wallet whose owner turns out to have a Safe wallet', async () => {
  const { signer, client, provider, address, buy } = await createTrader(30n);
  await buy(10);
  await control.run('polymarket', 'makeSafeUser', { owner: signer.address, dollars: '5' });
  const { walletType } = await provider.getAccountState({ ownerAddress: signer.address });
  expect([walletType, await provider.getBalance({ address: signer.address })]).toEqual(['safe', 25]);
  expect(await buy(20)).toMatchObject({ spentAmount: 20 });
  expect(await provider.getBalance({ address: signer.address })).toBe(5);

  await chain.mint({ token: pusd, to: address, amount: 7n * DOLLAR });
  // Another phone has paid in, so this one hears of it only by asking again.
  await provider.getAccountState({ ownerAddress: signer.address });
  await chain.setBalance({ address: signer.address, value: 10n ** 18n });
  const { to, callData: data } = await provider.signWithdraw({ callData: payOutTo(signer.address, 12n), signer });
  await chain.waitForTransactionReceipt({ hash: await client.sendTransaction({ to, data }) });
  expect(await moneyOf(usdce, signer.address)).toBe(12n * DOLLAR);
});

it('signs no claim that another device has made since the user was asked', async () => {
  const { signer, provider, start, token, buy } = await createTrader(30n, '20102');
  await buy(10);
  await control.run('polymarket', 'resolve', { market: token.outcomeTokenId, winner: 0 });
  const positions = await vi.waitFor(async () => {
    const found = await provider.getPositions({ address: signer.address, claimable: true });
    expect(found).toHaveLength(1);
    return found;
  });
  const claim = { transactionMeta: {} as TransactionMeta, signer, positions };
  expect(await provider.beforeSignClaim(claim)).toBeDefined();
  await start().publishClaim(claim);
  await expect(provider.beforeSignClaim(claim)).rejects.toThrow(NothingToClaimError);
});

describe('shares in the owner’s other wallet', () => {
  const sell = async ({ signer, provider, token }: Awaited<ReturnType<typeof createTrader>>, size: number) =>
    provider.placeOrder({
      signer,
      preview: await provider.previewOrder({ ...token, side: Side.SELL, size, signer }),
    });

  it('are listed, sold and claimed after a Safe wallet was found', async () => {
    const trader = await createTrader(50n);
    const { signer, client, provider, buy } = trader;
    const won = await findToken(provider, '20005');
    await buy(10);
    const bet = await provider.previewOrder({ ...won, side: Side.BUY, size: 10, signer });
    const { receivedAmount } = await provider.placeOrder({ signer, preview: bet });
    await control.run('polymarket', 'makeSafeUser', { owner: signer.address, dollars: '5' });
    expect(await provider.getAccountState({ ownerAddress: signer.address })).toMatchObject({ walletType: 'safe' });
    const sizes = (await provider.getPositions({ address: signer.address })).map(({ size }) => size);
    expect(sizes.toSorted()).toEqual([20, receivedAmount].toSorted());
    expect(await sell(trader, 15)).toMatchObject({ spentAmount: 15 });

    await control.run('polymarket', 'resolve', { market: won.outcomeTokenId, winner: 0 });
    const positions = await vi.waitFor(async () => {
      const found = await provider.getPositions({ address: signer.address, claimable: true });
      expect(found).toMatchObject([{ size: receivedAmount }]);
      return found;
    });
    const before = await provider.getBalance({ address: signer.address });
    await chain.setBalance({ address: signer.address, value: 10n ** 18n });
    const { transactions } = await provider.prepareClaim({ positions, signer });
    await chain.waitForTransactionReceipt({ hash: await client.sendTransaction(transactions[0].params) });
    provider.confirmClaim({ positions, signer });
    expect(await provider.getBalance({ address: signer.address })).toBeCloseTo(before + receivedAmount, 5);
    // Another device with the account may still list them.
    await expect(provider.prepareClaim({ positions, signer })).rejects.toThrow(NothingToClaimError);
  });

  it('are listed and sold when they were sent to an unused Safe wallet', async () => {
    const trader = await createTrader(50n);
    const { signer, client, provider, address, token, buy } = trader;
    await buy(10);
    const safe = await deploySafe(signer, client);
    const tokenId = token.outcomeTokenId;
    const data = encodeErc1155Transfer({ from: address, to: safe, tokenId, amount: 15n * DOLLAR });
    const calls = [{ target: polymarketContracts.outcomeTokens, value: '0', data }];
    await runDepositWalletBatch({ signer, walletAddress: address, calls });
    provider.forgetAccounts();
    expect(await provider.getPositions({ address: signer.address })).toMatchObject([{ size: 20 }]);
    expect(await sell(trader, 18)).toMatchObject({ spentAmount: 18 });
    await vi.waitFor(async () =>
      expect(await provider.getPositions({ address: signer.address })).toMatchObject([{ size: 2 }]),
    );
  });
});

describe('a batch', () => {
  it('is sent once, and found on the chain, when the relayer’s answer is lost or it was busy', async () => {
    const { signer, address: walletAddress, buy } = await createTrader(30n);
    await buy(10);
    const payOut = () => {
      const calls = buildUnwrapCalls({ recipient: signer.address, amount: 5n * DOLLAR });
      const described = calls.map(({ to, data }) => ({ target: to, value: '0', data }));
      return runDepositWalletBatch({ signer, walletAddress, calls: described });
    };
    await control.setScenario('polymarket', 'answer-lost', { only: '"/submit"' });
    const hash = await payOut();
    expect((await chain.getTransactionReceipt({ hash })).status).toBe('success');
    expect(await moneyOf(usdce, signer.address)).toBe(5n * DOLLAR);

    await control.setScenario('polymarket', 'wallet-busy');
    const waiting = payOut();
    await new Promise((resolve) => setTimeout(resolve, 500));
    expect(await moneyOf(usdce, signer.address)).toBe(5n * DOLLAR);
    await control.setScenario('polymarket', 'normal');
    await waiting;
    expect(await moneyOf(usdce, signer.address)).toBe(10n * DOLLAR);
  });

  it.each([
    { kind: 'is still under way', minedAfterMs: 1500 },
    { kind: 'has been carried out', minedAfterMs: 0 },
  ])("pays once when the phone's system sends it again while the first copy $kind", async ({ minedAfterMs }) => {
    const { signer, provider, buy } = await createTrader(30n);
    await buy(10);
    const refusals: string[] = [];
    interfere((body, send) => {
      if (!body.includes('"path":"/submit"') || refusals.length > 0) return undefined;
      return (async () => {
        await send();
        if (!minedAfterMs) await vi.waitFor(async () => expect(await moneyOf(usdce, signer.address)).toBe(5n * DOLLAR));
        const second = await send();
        refusals.push(await second.clone().text());
        return second;
      })();
    });
    if (minedAfterMs) await control.setBlocks({ chainId: 137, blocks: 'manual' });
    const paying = provider.publishWithdraw({ callData: payOutTo(signer.address, 5n), signer });
    paying.catch(() => undefined);
    await new Promise((resolve) => setTimeout(resolve, minedAfterMs));
    await control.setBlocks({ chainId: 137, blocks: 'instant' });
    const { transactionHash: hash } = await paying;
    expect(refusals).toEqual([expect.stringContaining(minedAfterMs ? 'busy' : 'nonce')]);
    expect((await chain.getTransactionReceipt({ hash: hash! })).status).toBe('success');
    expect(await moneyOf(usdce, signer.address)).toBe(5n * DOLLAR);
  });

  it('is followed, and not sent again, when the relayer accepted it but refuses to give its status', async () => {
    const { signer, provider, address, buy } = await createTrader(30n);
    await buy(10);
    interfere((body) =>
      body.includes('"path":"/transaction"') ? Response.json({ error: 'wallet busy' }, { status: 429 }) : undefined,
    );
    await control.setBlocks({ chainId: 137, blocks: 'manual' });
    const paying = provider.publishWithdraw({ callData: payOutTo(signer.address, 5n), signer });
    await new Promise((resolve) => setTimeout(resolve, 2000));
    await control.setBlocks({ chainId: 137, blocks: 'instant' });
    const { transactionHash: hash } = await paying;
    expect((await chain.getTransactionReceipt({ hash: hash! })).status).toBe('success');
    expect(await moneyOf(usdce, signer.address)).toBe(5n * DOLLAR);
    expect(await moneyOf(pusd, address)).toBe(15n * DOLLAR);
  });
});

it('reports an order as placed that arrived late, after its second attempt was refused', async () => {
  const { provider, signer, buy } = await createTrader(30n);
  await buy(5);
  const sent: string[] = [];
  interfere((body, send) => {
    if (!body.includes('"orderType"')) return undefined;
    if (sent.push(body) > 1) {
      return Response.json({ success: false, errorMsg: 'not enough balance / allowance' }, { status: 400 });
    }
    setTimeout(() => void send(), 4000);
    return new Response('', { status: 504 });
  });
  expect(await buy(10)).toMatchObject({ spentAmount: 10 });
  expect(sent).toHaveLength(2);
  expect(await provider.getBalance({ address: signer.address })).toBe(15);
});

describe('an order with an unknown result', () => {
  it('is looked up after the app was killed, and a retry does not buy it twice', async () => {
    const { signer, provider, start, token, buy } = await createTrader(40n);
    await buy(5);
    const preview = await provider.previewOrder({ ...token, side: Side.BUY, size: 10, signer });
    const balanceOf = () => provider.getBalance({ address: signer.address });
    let isRunning = true;
    interfere((body, send) => {
      if (!isRunning || !body.includes('"orderType"')) return undefined;
      isRunning = false;
      return send().then(() => new Promise<never>(() => {}));
    });
    // The fee has grown since the user agreed, and the money covers a smaller stake.
    const smaller = { ...preview, agreedAmount: 10, maxAmountSpent: 9, minAmountReceived: 18 };
    void provider.placeOrder({ signer, preview: smaller }).catch(() => undefined);
    await vi.waitFor(async () => expect(await balanceOf()).toBe(26), 30_000);

    const restarted = start();
    expect(await restarted.placeOrder({ signer, preview })).toMatchObject({ spentAmount: 9 });
    expect(await balanceOf()).toBe(26);
    expect(await restarted.placeOrder({ signer, preview })).toMatchObject({ spentAmount: 10 });
    expect(await balanceOf()).toBe(16);
  });

  it('is not called failed while it can still be filled, and the same order then counts as a new one', async () => {
    const { signer, provider, lateOrders, buy } = await createTrader(40n);
    await buy(5);
    let isSilent = true;
    let sent = 0;
    interfere((body, send, url) => {
      if (!isSilent || !(body.includes('"orderType"') || url.includes('/data/order/'))) return undefined;
      const silence = new Response('', { status: 502 });
      return body.includes('"orderType"') && ++sent === 1 ? send().then(() => silence) : silence;
    });
    const told = vi.fn();
    const placing = buy(10);
    placing.then(told, told);
    await vi.waitFor(() => expect(sent).toBe(5), 30_000);
    await new Promise((resolve) => setTimeout(resolve, 5000));
    expect(told).not.toHaveBeenCalled();
    isSilent = false;
    expect(await placing).toMatchObject({ spentAmount: 10, receivedAmount: 20 });
    expect(lateOrders).toEqual([]);
    expect(await buy(10)).toMatchObject({ spentAmount: 10 });
    expect(await provider.getBalance({ address: signer.address })).toBe(15);
  });

  it('has failed once it can no longer arrive, and the next one is bought at its own price', async () => {
    const { signer, provider, kept, token, buy } = await createTrader(40n);
    await buy(5);
    const leastShares: number[] = [];
    let isDown = true;
    interfere((body) => {
      if (!body.includes('"orderType"')) return undefined;
      leastShares.push(Number(JSON.parse(body).order.takerAmount));
      return isDown ? new Response('', { status: 503 }) : undefined;
    });
    const told = vi.fn();
    const placing = buy(10);
    placing.then(told, told);
    await vi.waitFor(() => expect(leastShares).toHaveLength(5), 30_000);
    await new Promise((resolve) => setTimeout(resolve, 5000));
    expect(told).not.toHaveBeenCalled();
    // The phone's clock is set ahead by a minute, after which the order could no longer arrive.
    for (const [owner, order] of kept) kept.set(owner, { ...order, sentAt: order.sentAt - 60_000 });
    await new Promise((resolve) => setTimeout(resolve, 3000));
    expect(told).not.toHaveBeenCalled();
    // Simulates that the minute has really passed.
    const readTime = performance.now.bind(performance);
    vi.spyOn(performance, 'now').mockImplementation(() => readTime() + 60_000);
    await expect(placing).rejects.toThrow('PREDICT_PLACE_ORDER_FAILED');
    isDown = false;
    await control.run('polymarket', 'setPrice', { market: token.outcomeTokenId, price: 0.24 });
    expect(await buy(10)).toMatchObject({ spentAmount: 10 });
    expect(leastShares.at(-1)).toBeGreaterThan(leastShares[0]! * 1.5);
    expect(await provider.getBalance({ address: signer.address })).toBe(25);
  });

  it.each([
    { kind: 'refuses to answer for a while', refusal: 429, isRevoked: false },
    { kind: 'no longer accepts the credentials', refusal: 401, isRevoked: true },
  ])('is found out for a second press after a restart when the venue $kind', async ({ refusal, isRevoked }) => {
    const { signer, provider, start, token, buy } = await createTrader(40n);
    await buy(5);
    const preview = await provider.previewOrder({ ...token, side: Side.BUY, size: 10, signer });
    const restarted = start();
    let [isRunning, refused, renewed] = [true, 0, 0];
    interfere((body, send, url) => {
      if (isRunning && body.includes('"orderType"')) {
        isRunning = false;
        return send().then(() => new Promise<never>(() => {}));
      }
      if (url.endsWith('/auth/api-key')) renewed++;
      if (!url.includes('/data/order/') || (isRevoked ? renewed > 1 : refused > 1)) return undefined;
      refused++;
      return new Response('', { status: refusal });
    });
    void provider.placeOrder({ signer, preview }).catch(() => undefined);
    await vi.waitFor(async () => expect(await provider.getBalance({ address: signer.address })).toBe(25), 30_000);
    expect(await restarted.placeOrder({ signer, preview })).toMatchObject({ spentAmount: 10 });
    expect(await provider.getBalance({ address: signer.address })).toBe(25);
  });

  it('is bought once when the same bet is placed after a restart while the first is being looked up', async () => {
    const { signer, provider, start, token, buy, lateOrders } = await createTrader(40n);
    await buy(5);
    const preview = await provider.previewOrder({ ...token, side: Side.BUY, size: 10, signer });
    let isRunning = true;
    let look = () => {};
    const looked = new Promise<void>((resolve) => (look = resolve));
    interfere((body, send, url) => {
      if (isRunning && body.includes('"orderType"')) {
        isRunning = false;
        return send().then(() => new Promise<never>(() => {}));
      }
      if (!url.includes('/data/order/')) return undefined;
      look();
      return new Promise((resolve) => setTimeout(resolve, 500)).then(send);
    });
    void provider.placeOrder({ signer, preview }).catch(() => undefined);
    await vi.waitFor(async () => expect(await provider.getBalance({ address: signer.address })).toBe(25), 30_000);
    const restarted = start();
    void restarted.resumeUnsettledOrder(signer);
    await looked;
    expect(await restarted.placeOrder({ signer, preview })).toMatchObject({ spentAmount: 10 });
    expect(await provider.getBalance({ address: signer.address })).toBe(25);
    expect(lateOrders).toEqual([]);
  });

  it('is neither sent nor stored again after the wallet was erased', async () => {
    const { provider, kept, buy } = await createTrader(20n);
    let sent = 0;
    interfere((body) => {
      if (!body.includes('"orderType"')) return undefined;
      sent++;
      return new Response('', { status: 503 });
    });
    const told = vi.fn();
    buy(10).then(told, told);
    await vi.waitFor(() => expect(sent).toBe(1), 30_000);
    kept.clear();
    provider.forgetAccounts();
    await new Promise((resolve) => setTimeout(resolve, 4000));
    expect([sent, kept.size]).toEqual([1, 0]);
    expect(told).not.toHaveBeenCalled();
  });

  it('is reported as failed after a restart when it has never arrived', async () => {
    const { signer, provider, start, kept, lateOrders, token } = await createTrader(10n);
    const preview = await provider.previewOrder({ ...token, side: Side.BUY, size: 5, signer });
    kept.set(signer.address.toLowerCase(), { orderId: `0x${'1'.repeat(64)}`, sentAt: Date.now() - 60_000, preview });
    await start().resumeUnsettledOrder(signer);
    expect(lateOrders).toMatchObject([{ preview: { side: 'BUY' }, spentAmount: 0, receivedAmount: 0 }]);
    expect(kept.size).toBe(0);
  });
});

it('asks for no signature after money has moved', async () => {
  const { provider, signer } = await createTrader(1n);
  const signTypedMessage = vi.fn();
  await provider.syncDepositWalletBalanceAllowanceForSignerIfNeeded({ signer: { ...signer, signTypedMessage } });
  expect(signTypedMessage).not.toHaveBeenCalled();
});

it('shows a purchase at once, and never twice, while the venue’s list is outdated', async () => {
  const { signer, provider, buy } = await createTrader(50n);
  const readSizes = async () => (await provider.getPositions({ address: signer.address })).map(({ size }) => size);
  await control.run('polymarket', 'letPositionsLag', { seconds: 600 });
  await buy(10);
  expect(await readSizes()).toEqual([20]);
  await buy(5);
  expect(await readSizes()).toEqual([30]);
  await control.run('polymarket', 'letPositionsLag', { seconds: 0 });
  await vi.waitFor(async () => {
    const [position, ...others] = await provider.getPositions({ address: signer.address });
    expect(position).toMatchObject({ size: 30 });
    expect(position?.optimistic).toBeUndefined();
    expect(others).toEqual([]);
  }, 30_000);
});

it('reports a blocked region, and buys nothing there', async () => {
  const { signer, provider, buy } = await createTrader(10n);
  await control.run('polymarket', 'blockRegion', { isBlocked: true });
  await expect(buy(5)).rejects.toThrow('PREDICT_NOT_ELIGIBLE');
  await control.run('polymarket', 'blockRegion', { isBlocked: false });
  expect(await provider.getBalance({ address: signer.address })).toBe(10);
});

it('buys nothing once the market has ended by the venue’s clock, whatever the phone’s clock says', async () => {
  const { signer, provider, token } = await createTrader(10n);
  const preview = await provider.previewOrder({ ...token, side: Side.BUY, size: 5, signer });
  const bet = { signer, preview: { ...preview, endsAt: Date.now() + 60_000 } };
  await control.run('world', 'moveClock', { seconds: 120 });
  await expect(provider.placeOrder(bet)).rejects.toThrow('PREDICT_PREVIEW_NO_ORDER_BOOK');
  expect(await provider.getBalance({ address: signer.address })).toBe(10);
});
