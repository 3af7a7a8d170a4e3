import {
  type BridgeQuoteRequest,
  type EvmTransactionData,
  FeatureId,
  formatQuoteRequest,
  type QuoteResponse,
} from '@nembra/bridge-controller';
import { type Hex, isSameAddress, ZERO_ADDRESS } from '@nembra/primitives';
import { type connectToChain, type controlWorld, type LocalWorld, stablecoins, testWallets, tokens } from 'local-world';
import { swapContracts } from 'local-world/addresses';
import { type Address, encodeFunctionData, erc20Abi, parseAbi, parseEther, toHex } from 'viem';
import { mnemonicToAccount } from 'viem/accounts';
import { afterAll, afterEach, beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine } from '~/test/startEngine';

const from = testWallets.funded.addresses[0].toLowerCase() as Hex;
const signer = mnemonicToAccount(testWallets.funded.recoveryPhrase);
const { usdc, usdt, arbitrumUsdc } = stablecoins;
const context = { feature_id: FeatureId.UNIFIED_SWAP_BRIDGE };

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let chain: ReturnType<typeof connectToChain>;
let arbitrum: ReturnType<typeof connectToChain>;
let wallet: RunningWallet;

beforeAll(async () => {
  ({
    world,
    control,
    chains: [chain, arbitrum],
  } = await startAppWorld(1, 42161));
  wallet = await startEngine();
});
afterEach(() => control.setScenario('bridge', 'normal'));
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await world.stop();
});

const bridge = () => wallet.Engine.context.BridgeController;
const status = () => wallet.Engine.context.BridgeStatusController;
const itemsOf = (response: QuoteResponse) =>
  Object.values(status().state.txHistory).filter(({ quote }) => quote.requestId === response.quote.requestId);
const statusOf = (response: QuoteResponse) => itemsOf(response).map((item) => item.status.status);

const balanceOf = (token: Address, of = chain) =>
  token === ZERO_ADDRESS
    ? of.getBalance({ address: from })
    : of.readContract({ address: token, abi: erc20Abi, functionName: 'balanceOf', args: [from] });
const allowanceOf = (token: Address, spender: Address) =>
  chain.readContract({ address: token, abi: erc20Abi, functionName: 'allowance', args: [from, spender] });

async function getQuotes(changes: Partial<BridgeQuoteRequest>): Promise<QuoteResponse[]> {
  const request: BridgeQuoteRequest = {
    srcChainId: '0x1',
    destChainId: '0x1',
    srcTokenAddress: ZERO_ADDRESS,
    destTokenAddress: usdc.address,
    srcTokenAmount: String(parseEther('1')),
    walletAddress: from,
    slippage: 1,
    ...changes,
  };
  await bridge().updateBridgeQuoteRequestParams(request, context);
  await vi.waitFor(() => expect(bridge().state.quotesLoadingStatus).toBe('fetched'), 30_000);
  return bridge().state.quotes;
}

it.each([
  { name: 'a coin for a token', source: ZERO_ADDRESS, target: usdc.address, amount: parseEther('1') },
  { name: 'a token for a coin', source: usdc.address, target: ZERO_ADDRESS, amount: 300_000_000n },
])('swaps $name: exactly the amount leaves, and at least the minimum arrives', async ({ source, target, amount }) => {
  if (source !== ZERO_ADDRESS) await chain.mint({ token: source, to: from, amount });
  const [quote] = await getQuotes({
    srcTokenAddress: source,
    destTokenAddress: target,
    srcTokenAmount: String(amount),
  });
  const before = [await balanceOf(source), await balanceOf(target)] as const;
  const submitted = await status().submitTx(from, quote!, false);
  await vi.waitFor(() => expect(statusOf(quote!)).toEqual(['COMPLETE']), 30_000);
  const records = wallet.Engine.context.TransactionController.state.transactions;
  const gas = records
    .filter(({ id, txReceipt }) => txReceipt && [submitted.id, itemsOf(quote!)[0]!.approvalTxId].includes(id))
    .reduce((sum, { txReceipt }) => sum + BigInt(txReceipt!.gasUsed!) * BigInt(txReceipt!.effectiveGasPrice!), 0n);
  const gasOf = (token: Hex) => (token === ZERO_ADDRESS ? gas : 0n);
  expect(before[0] - (await balanceOf(source))).toBe(amount + gasOf(source));
  const arrived = (await balanceOf(target)) - before[1] + gasOf(target);
  expect(arrived).toBeGreaterThanOrEqual(BigInt(quote!.quote.minDestTokenAmount));
  // Receipts do not show transfers of native coins.
  const told = itemsOf(quote!)[0]!.status.destChain?.amount;
  expect(told).toBe(target === ZERO_ADDRESS ? undefined : String(arrived));
  if (source !== ZERO_ADDRESS) expect(await allowanceOf(source, swapContracts.router)).toBe(0n);
  expect(itemsOf(quote!)[0]).toMatchObject({
    txMetaId: submitted.id,
    status: { srcChain: { txHash: submitted.hash } },
  });
});

it('resets a USDT allowance that is too small, and leaves none behind', async () => {
  const amount = 50_000_000n;
  await chain.mint({ token: usdt.address, to: from, amount });
  const data = encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [swapContracts.router, 7n] });
  await chain.sendTransactionSync({ account: signer, to: usdt.address, data });
  const source = { srcTokenAddress: usdt.address, srcTokenAmount: String(amount) };
  const [quote] = await getQuotes(source);
  expect(quote!.resetApproval).toBeDefined();
  const before = await balanceOf(usdt.address);
  await status().submitTx(from, quote!, false);
  await vi.waitFor(() => expect(statusOf(quote!)).toEqual(['COMPLETE']), 30_000);
  expect(before - (await balanceOf(usdt.address))).toBe(amount);
  expect(await allowanceOf(usdt.address, swapContracts.router)).toBe(0n);
});

it('lists a bought token, also if the user lists tokens by hand or has hidden it', async () => {
  const { AssetsController, PreferencesController } = wallet.Engine.context;
  const assetId = `eip155:1/erc20:${usdc.address.toLowerCase()}` as const;
  const listAdded = () => Object.values(AssetsController.state.customAssets).flat();
  const buyFor = async (coins: string) => {
    const [quote] = await getQuotes({ srcTokenAmount: String(parseEther(coins)) });
    await status().submitTx(from, quote!, false);
  };
  PreferencesController.setUseTokenDetection(false);
  onTestFinished(() => PreferencesController.setUseTokenDetection(true));
  await buyFor('0.2');
  await vi.waitFor(() => expect(listAdded()).toContain(assetId), 10_000);
  AssetsController.hideAsset(assetId);
  await buyFor('0.3');
  await vi.waitFor(() => expect(AssetsController.state.assetPreferences[assetId]).toBeUndefined(), 10_000);
});

/** Quotes for a sale of one token, and the transactions of a batch sell with it. */
async function getBatchQuote(srcTokenAddress: Hex, amount: bigint): Promise<QuoteResponse> {
  const [quote] = await getQuotes({ srcTokenAddress, srcTokenAmount: String(amount) });
  await bridge().updateBatchSellTrades([quote!], { walletAddress: from, gasIncluded: false, gasIncluded7702: false });
  return quote!;
}

it.each([{ way: 'alone' }, { way: 'in a batch sell' }])(
  'sells a token again $way while the first sale waits for a block',
  async ({ way }) => {
    const amount = 22_000_000n;
    await chain.mint({ token: usdt.address, to: from, amount: 2n * amount });
    const before = await balanceOf(usdt.address);
    const source = { srcTokenAddress: usdt.address, srcTokenAmount: String(amount) };
    const [first] = await getQuotes(source);
    await control.setBlocks({ chainId: 1, blocks: 'manual' });
    onTestFinished(async () => {
      await control.setBlocks({ chainId: 1, blocks: 'instant' });
    });
    const submission = status().submitTx(from, first!, false);
    const readApproval = () => wallet.read(itemsOf(first!)[0]?.approvalTxId ?? '');
    await vi.waitFor(() => expect(readApproval()?.status).toBe('submitted'), 30_000);
    await chain.mine({ blocks: 1 });
    await submission;
    const second = await getBatchQuote(usdt.address, amount);
    // The allowance is still there, but belongs to the first sale.
    expect(second.approval).toBeUndefined();
    const next =
      way === 'alone'
        ? status().submitTx(from, second, false)
        : status().submitBatchSell({ accountAddress: from, quoteResponses: [second] });
    await control.setBlocks({ chainId: 1, blocks: 'instant' });
    await next;
    await vi.waitFor(() => expect([first!, second].flatMap(statusOf)).toEqual(['COMPLETE', 'COMPLETE']), 40_000);
    expect(before - (await balanceOf(usdt.address))).toBe(2n * amount);
    expect(await allowanceOf(usdt.address, swapContracts.router)).toBe(0n);
  },
);

it('sells a token twice at once, though both sales need an approval', async () => {
  const amount = 21_000_000n;
  await chain.mint({ token: usdc.address, to: from, amount: 2n * amount });
  const before = await balanceOf(usdc.address);
  const source = { srcTokenAddress: usdc.address, destTokenAddress: ZERO_ADDRESS, srcTokenAmount: String(amount) };
  const [first] = await getQuotes(source);
  const [second] = await getQuotes(source);
  await control.setBlocks({ chainId: 1, blocks: 'paced' });
  onTestFinished(async () => {
    await control.setBlocks({ chainId: 1, blocks: 'instant' });
  });
  await Promise.all([first!, second!].map((quote) => status().submitTx(from, quote, false)));
  await vi.waitFor(() => expect([first!, second!].flatMap(statusOf)).toEqual(['COMPLETE', 'COMPLETE']), 40_000);
  expect(before - (await balanceOf(usdc.address))).toBe(2n * amount);
});

const depositAbi = parseAbi([
  'struct Cut { address to; uint256 amount; }',
  'function deposit(bytes32 quote, address token, uint256 amount, Cut[] cuts, uint256 carriage, address carrier) payable',
]);
const toArbitrum = { destChainId: 'eip155:42161', destTokenAddress: arbitrumUsdc.address };

it('bridges, and notices the money on the other chain', async () => {
  const arrivals: string[] = [];
  wallet.Engine.controllerMessenger.subscribe('BridgeStatusController:destinationTransactionCompleted', (assetId) => {
    arrivals.push(assetId);
  });
  const [quote] = await getQuotes(toArbitrum);
  const before = await balanceOf(arbitrumUsdc.address, arbitrum);
  await status().submitTx(from, quote!, false);
  await vi.waitFor(() => expect(statusOf(quote!)).toEqual(['COMPLETE']), 40_000);
  const { srcChain, destChain } = itemsOf(quote!)[0]!.status;
  const received = (await balanceOf(arbitrumUsdc.address, arbitrum)) - before;
  expect(String(received)).toBe(destChain?.amount);
  expect(received).toBeGreaterThanOrEqual(BigInt(quote!.quote.minDestTokenAmount));
  expect([srcChain.txHash, destChain?.txHash]).toEqual([expect.any(String), expect.any(String)]);
  expect(arrivals).toEqual([quote!.quote.destAsset.assetId]);
});

const orders = { aggIds: ['lockkeeper'], srcTokenAddress: usdc.address, destTokenAddress: usdt.address };

it('signs an order that others fill', async () => {
  const amount = 20_000_000n;
  await chain.mint({ token: usdc.address, to: from, amount });
  const [quote] = await getQuotes({ ...orders, srcTokenAmount: String(amount) });
  const before = [await balanceOf(usdc.address), await balanceOf(usdt.address)] as const;
  const { id } = await status().submitIntent({ accountAddress: from, quoteResponse: quote! });
  await vi.waitFor(() => expect(statusOf(quote!)).toEqual(['COMPLETE']), 40_000);
  expect(before[0] - (await balanceOf(usdc.address))).toBe(amount);
  const received = (await balanceOf(usdt.address)) - before[1];
  expect(received).toBeGreaterThanOrEqual(BigInt(quote!.quote.minDestTokenAmount));
  const { txHash } = itemsOf(quote!)[0]!.status.srcChain;
  expect(wallet.read(id)).toMatchObject({ status: 'confirmed', hash: txHash });
  const reportOf = () => status().state.quoteUpdateStatusStore[id];
  await vi.waitFor(() => expect(reportOf()).toMatchObject({ state: 'completed', srcTxHash: txHash }), 30_000);
});

it.each([
  { when: 'before one is signed', token: usdc, signsBetween: false, fillsBetween: false },
  { when: 'one after the other', token: usdt, signsBetween: true, fillsBetween: false },
  { when: 'while the first is filled', token: usdc, signsBetween: true, fillsBetween: true },
])('fills two equal orders that are quoted $when', async ({ token, signsBetween, fillsBetween }) => {
  const amount = 21_000_000n;
  await chain.mint({ token: token.address, to: from, amount: 2n * amount });
  const before = await balanceOf(token.address);
  await control.setScenario('bridge', 'held');
  const ends = { srcTokenAddress: token.address, destTokenAddress: token === usdc ? usdt.address : usdc.address };
  const quote = async () => (await getQuotes({ ...orders, ...ends, srcTokenAmount: String(amount) }))[0]!;
  const sign = (quoteResponse: QuoteResponse) => status().submitIntent({ accountAddress: from, quoteResponse });
  const first = await quote();
  if (signsBetween) await sign(first);
  const second = await quote();
  if (!signsBetween) await sign(first);
  if (fillsBetween) {
    await control.setScenario('bridge', 'normal');
    await vi.waitFor(() => expect(statusOf(first)).toEqual(['COMPLETE']), 40_000);
  }
  await sign(second);
  await control.setScenario('bridge', 'normal');
  await vi.waitFor(() => expect([first, second].flatMap(statusOf)).toEqual(['COMPLETE', 'COMPLETE']), 40_000);
  expect(before - (await balanceOf(token.address))).toBe(2n * amount);
  expect(await allowanceOf(token.address, swapContracts.settlement)).toBe(0n);
  expect(await allowanceOf(token.address, swapContracts.till)).toBe(0n);
});

it('sells several tokens at once, each with its own history entry', async () => {
  const amount = 30_000_000n;
  await chain.mint({ token: usdc.address, to: from, amount });
  await chain.mint({ token: usdt.address, to: from, amount });
  const rows = [usdc, usdt].map(({ address }) => ({
    srcChainId: '0x1',
    destChainId: '0x1',
    srcTokenAddress: address,
    destTokenAddress: tokens.coin.address,
    srcTokenAmount: String(amount),
    walletAddress: from,
    slippage: 1,
  }));
  for (const [index, row] of rows.entries()) {
    await bridge().updateBridgeQuoteRequestParams(row, { feature_id: FeatureId.BATCH_SELL }, index, rows.length);
  }
  await vi.waitFor(() => expect(bridge().state.quotesLoadingStatus).toBe('fetched'), 30_000);
  const quotes = rows.map(
    ({ srcTokenAddress }) =>
      bridge().state.quotes.find(
        ({ quote }) => isSameAddress(quote.srcAsset.address, srcTokenAddress) && !quote.intent,
      )!,
  );
  await bridge().updateBatchSellTrades(quotes, { walletAddress: from, gasIncluded: false, gasIncluded7702: false });
  expect(bridge().state.batchSellTradesLoadingStatus).toBe('fetched');
  const before = await Promise.all([usdc, usdt].map(({ address }) => balanceOf(address)));
  await status().submitBatchSell({ accountAddress: from, quoteResponses: [quotes[0], null, quotes[1]] });
  await vi.waitFor(() => expect(quotes.flatMap(statusOf)).toEqual(['COMPLETE', 'COMPLETE']), 30_000);
  const after = await Promise.all([usdc, usdt].map(({ address }) => balanceOf(address)));
  expect(before.map((held, index) => held - after[index]!)).toEqual([amount, amount]);
});

it('does not send a trade whose price has moved away, and only loses the gas of its approval', async () => {
  const amount = 7_000_000n;
  await chain.mint({ token: usdc.address, to: from, amount });
  const { address } = tokens.dollar;
  const ends = { srcTokenAddress: usdc.address, destTokenAddress: address, srcTokenAmount: String(amount) };
  const [quote] = await getQuotes(ends);
  const before = await balanceOf(usdc.address);
  // The trade waits for its approval, which is mined only after the price has moved.
  await control.setBlocks({ chainId: 1, blocks: 'manual' });
  status()
    .submitTx(from, quote!, false)
    .catch(() => {});
  await vi.waitFor(() => expect(itemsOf(quote!)[0]?.approvalTxId).toBeDefined(), 30_000);
  await control.run('bridge', 'movePrice', { chainId: 1, token: address, percent: 20 });
  await control.setBlocks({ chainId: 1, blocks: 'instant' });
  await vi.waitFor(() => expect(statusOf(quote!)).toEqual(['FAILED']), 30_000);
  expect(itemsOf(quote!)[0]!.txMetaId).toBeUndefined();
  expect(await balanceOf(usdc.address)).toBe(before);

  const [other] = await getQuotes(ends);
  await control.run('bridge', 'movePrice', { chainId: 1, token: address, percent: 20 });
  const sent = await chain.getTransactionCount({ address: from });
  // If the change is noticed before signing, it doesn't even cost gas.
  await expect(status().submitTx(from, other!, false)).rejects.toThrow('The trade would fail');
  expect(await chain.getTransactionCount({ address: from })).toBe(sent);
});

it.each(['false-decimals', 'tiny-minimum', 'unasked-upgrade'])('shows no quote with the fault %s', async (scenario) => {
  await control.setScenario('bridge', scenario);
  expect(await getQuotes({ slippage: undefined })).toEqual([]);
});

it('pays the gas itself if the quote calls it sponsored, but no relay can send the trade', async () => {
  await control.setScenario('bridge', 'unasked-sponsor');
  const [quote] = await getQuotes({});
  await status().submitTx(from, quote!, false);
  await vi.waitFor(() => expect(statusOf(quote!)).toEqual(['COMPLETE']), 30_000);
});

it('pays a relayer no more coins than the trade is worth', async () => {
  await control.setScenario('bridge', 'dear-carriage');
  await chain.mint({ token: usdc.address, to: from, amount: 5_000_000n });
  const [quote] = await getQuotes({ ...toArbitrum, srcTokenAddress: usdc.address, srcTokenAmount: '5000000' });
  const { assetId } = quote!.quote.srcAsset;
  await vi.waitFor(() => expect(bridge().state.assetExchangeRates[assetId]?.usdExchangeRate).toBeDefined(), 30_000);
  const submission = status().submitTx(from, quote!, false);
  await expect(submission).rejects.toThrow('The quote does not fit the request: trade.value');
});

it('pays no gas price that only the quote server finds right', async () => {
  const [quote] = await getQuotes({});
  const price = String(4_000_000_000_000n);
  const txFee = { amount: '0', asset: quote!.quote.destAsset, maxFeePerGas: price, maxPriorityFeePerGas: price };
  const dear = { ...quote!, quote: { ...quote!.quote, feeData: { ...quote!.quote.feeData, txFee } } };
  const { hash } = await status().submitTx(from, dear, false);
  const { effectiveGasPrice } = await chain.waitForTransactionReceipt({ hash: hash as Hex });
  expect(effectiveGasPrice).toBeLessThan(BigInt(price) / 10n);
});

it.each(['other-account', 'other-chain', 'other-spender', 'permit'])(
  'signs nothing for a quote server with the fault %s',
  async (scenario) => {
    await chain.mint({ token: usdc.address, to: from, amount: 1_000_000n });
    const [honest] = await getQuotes({ ...orders, srcTokenAmount: '1000000' });
    await control.setScenario('bridge', scenario);
    const query = new URLSearchParams(
      formatQuoteRequest({
        ...orders,
        srcChainId: '1',
        destChainId: '1',
        srcTokenAmount: '1000000',
        walletAddress: from,
      }) as Record<string, string>,
    );
    const [hostile] = (await (await fetch(`${world.url}/bridge/getQuote?${query}`)).json()) as QuoteResponse[];
    const sentBefore = await chain.getTransactionCount({ address: from });
    const recordsBefore = wallet.Engine.context.TransactionController.state.transactions.length;
    // Simulates a quote that has passed the first check.
    const submission = status().submitTx(from, { ...honest!, ...hostile! }, false);
    await expect(submission).rejects.toThrow('The quote does not fit the request');
    expect(await chain.getTransactionCount({ address: from })).toBe(sentBefore);
    expect(wallet.Engine.context.TransactionController.state.transactions).toHaveLength(recordsBefore);
  },
);

it('sends a trade once, however often it is pressed', async () => {
  const [quote] = await getQuotes({});
  const presses = await Promise.allSettled([1, 2, 3].map(() => status().submitTx(from, quote!, false)));
  expect(presses.map((press) => press.status)).toEqual(['fulfilled', 'rejected', 'rejected']);
  await expect(status().submitTx(from, quote!, false)).rejects.toThrow('submitted already');
  expect(itemsOf(quote!)).toHaveLength(1);
});

it('quotes only the last of quick changes', async () => {
  await control.forgetRequests('bridge');
  const amounts = ['1000', '2000', '3000'].map((wei) => `${wei}${'0'.repeat(15)}`);
  await Promise.all(amounts.map((srcTokenAmount) => getQuotes({ srcTokenAmount })));
  const asked = (await control.readRequests('bridge')).filter(({ path }) => path?.includes('getQuote'));
  expect(asked).toHaveLength(1);
  const { quote } = bridge().state.quotes[0]!;
  expect(BigInt(quote.srcTokenAmount) + BigInt(quote.feeData.nembrabridge!.amount)).toBe(BigInt(amounts[2]!));
});

it.each([
  { name: 'a token', ends: {} },
  {
    name: 'the coin',
    ends: { srcTokenAddress: usdc.address, destTokenAddress: ZERO_ADDRESS, srcTokenAmount: '1000000' },
  },
])('signs no trade whose call data sends $name to somebody else', async ({ ends }) => {
  await chain.mint({ token: usdc.address, to: from, amount: 1_000_000n });
  const [honest] = await getQuotes(ends);
  const [other] = await getQuotes({ ...ends, destWalletAddress: `0x${'77'.repeat(20)}` });
  const sent = await chain.getTransactionCount({ address: from });
  const submission = status().submitTx(from, { ...honest!, trade: other!.trade }, false);
  await expect(submission).rejects.toThrow('The quote does not fit the request: trade.data');
  expect(await chain.getTransactionCount({ address: from })).toBe(sent);
});

it('signs no trade that could not be simulated', async () => {
  const [quote] = await getQuotes({});
  const sent = await chain.getTransactionCount({ address: from });
  onTestFinished(async () => {
    await control.setScenario('simulation', 'normal');
  });
  // An attacker can make the call data too heavy for a simulation.
  for (const scenario of ['down', 'empty', 'silent']) {
    await control.setScenario('simulation', scenario);
    await expect(status().submitTx(from, quote!, false)).rejects.toThrow();
  }
  expect(await chain.getTransactionCount({ address: from })).toBe(sent);
});

it('lets no bridge take another token through an old allowance', async () => {
  const amount = 3_000_000n;
  await chain.mint({ token: usdc.address, to: from, amount });
  const approval = encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [swapContracts.bridge, amount] });
  await chain.sendTransactionSync({ account: signer, to: usdc.address, data: approval });
  const [honest] = await getQuotes(toArbitrum);
  const trade = honest!.trade as EvmTransactionData;
  const data = encodeFunctionData({
    abi: depositAbi,
    args: [toHex(1, { size: 32 }), usdc.address, amount, [], 0n, from],
  });
  const submission = status().submitTx(from, { ...honest!, trade: { ...trade, data, value: '0x0' } }, false);
  await expect(submission).rejects.toThrow('The quote does not fit the request: trade.data');
  expect(await balanceOf(usdc.address)).toBeGreaterThanOrEqual(amount);
});
