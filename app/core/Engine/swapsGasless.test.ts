import { type BridgeQuoteRequest, FeatureId, type QuoteResponse } from '@nembra/bridge-controller';
import { type Hex, isSameAddress } from '@nembra/primitives';
import { type connectToChain, controlWorld, type LocalWorld, stablecoins, testWallets, tokens } from 'local-world';
import { erc20Abi, parseEther } from 'viem';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine } from '~/test/startEngine';

const from = testWallets.funded.addresses[0].toLowerCase() as Hex;
const { usdc, usdt } = stablecoins;
const amount = 200_000_000n;

let world: LocalWorld;
let chain: ReturnType<typeof connectToChain>;
let wallet: RunningWallet;

beforeAll(async () => {
  ({
    world,
    chains: [chain],
  } = await startAppWorld(1));
  await chain.setBalance({ address: from, value: 0n });
  await chain.mint({ token: usdc.address, to: from, amount: 10n * amount });
  wallet = await startEngine();
});
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await world.stop();
});

const balanceOf = (token: Hex) =>
  chain.readContract({ address: token, abi: erc20Abi, functionName: 'balanceOf', args: [from] });
const statusOf = ({ quote }: QuoteResponse) =>
  Object.values(wallet.Engine.context.BridgeStatusController.state.txHistory).find(
    (item) => item.quote.requestId === quote.requestId,
  )?.status.status;

async function getQuote(gas: Partial<BridgeQuoteRequest>): Promise<QuoteResponse> {
  const { BridgeController } = wallet.Engine.context;
  const request = {
    srcChainId: '0x1',
    destChainId: '0x1',
    srcTokenAddress: usdc.address,
    destTokenAddress: usdt.address,
    srcTokenAmount: String(amount),
    walletAddress: from,
    slippage: 1,
    ...gas,
  };
  await BridgeController.updateBridgeQuoteRequestParams(request, { feature_id: FeatureId.UNIFIED_SWAP_BRIDGE });
  await vi.waitFor(() => expect(BridgeController.state.quotesLoadingStatus).toBe('fetched'), 30_000);
  return BridgeController.state.quotes[0]!;
}

it('swaps from an account without native coins, and pays the gas from the trade', async () => {
  const { BridgeStatusController } = wallet.Engine.context;
  const quote = await getQuote({ gasIncluded7702: true });
  expect(quote.quote.gasIncluded7702).toBe(true);
  const before = [await balanceOf(usdc.address), await balanceOf(usdt.address)] as const;
  await BridgeStatusController.submitTx(from, quote, false);
  await vi.waitFor(() => expect(statusOf(quote)).toBe('COMPLETE'), 30_000);
  expect(before[0] - (await balanceOf(usdc.address))).toBe(amount);
  expect((await balanceOf(usdt.address)) - before[1]).toBeGreaterThanOrEqual(BigInt(quote.quote.minDestTokenAmount));
  expect(await chain.getBalance({ address: from })).toBe(0n);
});

it('sells as much again while a relay has the first sale and the wallet does not know its transaction', async () => {
  const { BridgeStatusController, TransactionController } = wallet.Engine.context;
  const control = controlWorld(world.url);
  const had = await balanceOf(usdc.address);
  const first = await getQuote({ gasIncluded7702: true });
  await control.setBlocks({ chainId: 1, blocks: 'manual' });
  const sales = [BridgeStatusController.submitTx(from, first, false)];
  const isWithRelay = () => TransactionController.state.transactions.some(({ hash, relay }) => relay?.uuid && !hash);
  await vi.waitFor(() => expect(isWithRelay()).toBe(true), 15_000);
  const second = await getQuote({ gasIncluded7702: true });
  await chain.mine({ blocks: 1 });
  await control.setBlocks({ chainId: 1, blocks: 'instant' });
  sales.push(BridgeStatusController.submitTx(from, second, false));
  await Promise.all(sales);
  expect(had - (await balanceOf(usdc.address))).toBe(2n * amount);
});

it('sells several tokens without native coins, in one transaction with a history entry for each', async () => {
  const { BridgeController, BridgeStatusController } = wallet.Engine.context;
  const sold = { [tokens.coin.address]: parseEther('400'), [usdt.address]: 50_000_000n };
  for (const [token, units] of Object.entries(sold)) await chain.mint({ token: token as Hex, to: from, amount: units });
  const rows = Object.entries(sold);
  for (const [index, [token, units]] of rows.entries()) {
    const row = {
      srcChainId: '0x1',
      destChainId: '0x1',
      srcTokenAddress: token,
      destTokenAddress: usdc.address,
      srcTokenAmount: String(units),
      walletAddress: from,
      slippage: 1,
    };
    await BridgeController.updateBridgeQuoteRequestParams(
      row,
      { feature_id: FeatureId.BATCH_SELL },
      index,
      rows.length,
    );
  }
  await vi.waitFor(() => expect(BridgeController.state.quotesLoadingStatus).toBe('fetched'), 30_000);
  const quotes = rows.map(
    ([token]) =>
      BridgeController.state.quotes.find(({ quote }) => isSameAddress(quote.srcAsset.address, token) && !quote.intent)!,
  );
  const details = { walletAddress: from, gasIncluded: false, gasIncluded7702: true };
  await BridgeController.updateBatchSellTrades(quotes, details);
  expect(BridgeController.state.batchSellTrades?.gasIncluded7702).toBe(true);
  const before = await balanceOf(usdc.address);
  await BridgeStatusController.submitBatchSell({ accountAddress: from, quoteResponses: quotes });
  await vi.waitFor(() => expect(quotes.map(statusOf)).toEqual(['COMPLETE', 'COMPLETE']), 30_000);
  const promised = quotes.reduce((sum, { quote }) => sum + BigInt(quote.minDestTokenAmount), 0n);
  const fee = BigInt(BridgeController.state.batchSellTrades?.fee?.amount ?? 0);
  expect((await balanceOf(usdc.address)) - before).toBeGreaterThanOrEqual(promised - fee);
  const items = Object.values(BridgeStatusController.state.txHistory).filter(
    ({ featureId }) => featureId === 'batch_sell',
  );
  expect(items).toHaveLength(2);
  expect(new Set(items.map(({ txMetaId }) => txMetaId)).size).toBe(1);
});

it('swaps in a bundle that pays its own gas, if the relay takes bundles', async () => {
  const { getVigiloClient } = await import('~/util/transactions');
  const { BridgeStatusController, RemoteFeatureFlagController } = wallet.Engine.context;
  const value = { '0x1': { isActive: true, batchStatusPollingInterval: 1000 } };
  const control = controlWorld(world.url);
  await control.run('flags', 'override', { flag: 'smartTransactionsNetworks', value });
  await control.run('vigilo', 'offer', { chainId: 1, sendBundle: true });
  await RemoteFeatureFlagController.updateRemoteFeatureFlags();
  getVigiloClient().refresh();
  await chain.setBalance({ address: from, value: 0n });
  const quote = await getQuote({ gasIncluded: true });
  expect(quote.quote.gasIncluded).toBe(true);
  const before = await balanceOf(usdc.address);
  const { id } = await BridgeStatusController.submitTx(from, quote, true);
  await vi.waitFor(() => expect(statusOf(quote)).toBe('COMPLETE'), 30_000);
  expect(before - (await balanceOf(usdc.address))).toBe(amount);
  expect(wallet.read(id)?.relay?.by).toBe('smartTransaction');
});
