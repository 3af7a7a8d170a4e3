import { FeatureId, type QuoteResponse } from '@nembra/bridge-controller';
import { type Hex, ZERO_ADDRESS } from '@nembra/primitives';
import { type connectToChain, type controlWorld, type LocalWorld, stablecoins, testWallets } from 'local-world';
import { parseEther } from 'viem';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine } from '~/test/startEngine';

const from = testWallets.funded.addresses[0].toLowerCase() as Hex;
const { usdc, arbitrumUsdc } = stablecoins;

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let chain: ReturnType<typeof connectToChain>;
let wallet: RunningWallet;

beforeAll(async () => {
  ({
    world,
    control,
    chains: [chain],
  } = await startAppWorld(1, 42161));
  wallet = await startEngine();
});
afterEach(async () => {
  await control.setScenario('bridge', 'normal');
  await control.setChainScenario({ network: 'mainnet', scenario: 'normal' });
  await control.setBlocks({ chainId: 1, blocks: 'instant' });
});
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await world.stop();
});

const status = () => wallet.Engine.context.BridgeStatusController;
const itemOf = ({ quote }: QuoteResponse) =>
  Object.values(status().state.txHistory).find((item) => item.quote.requestId === quote.requestId);

async function getQuote(changes: object): Promise<QuoteResponse> {
  const { BridgeController } = wallet.Engine.context;
  const request = {
    srcChainId: '0x1',
    destChainId: '0x1',
    srcTokenAddress: ZERO_ADDRESS,
    destTokenAddress: usdc.address,
    srcTokenAmount: String(parseEther('1')),
    walletAddress: from,
    slippage: 1,
    ...changes,
  };
  await BridgeController.updateBridgeQuoteRequestParams(request, { feature_id: FeatureId.UNIFIED_SWAP_BRIDGE });
  await vi.waitFor(() => expect(BridgeController.state.quotesLoadingStatus).toBe('fetched'), 30_000);
  return BridgeController.state.quotes[0]!;
}

async function restart(): Promise<void> {
  await wallet.Engine.destroyEngine();
  wallet = await startEngine({ isNew: false });
}

const countSent = () => chain.getTransactionCount({ address: from });
const sale = { srcTokenAddress: usdc.address, destTokenAddress: ZERO_ADDRESS, srcTokenAmount: '1000000' };

it('ended before the approval: nothing was sent, and nothing is sent later', async () => {
  await chain.mint({ token: usdc.address, to: from, amount: 1_000_000n });
  const quote = await getQuote(sale);
  const sent = await countSent();
  await control.setChainScenario({ network: 'mainnet', scenario: 'silent' });
  void status()
    .submitTx(from, quote, false)
    .catch(() => {});
  await vi.waitFor(() => expect(itemOf(quote)).toBeDefined(), 30_000);
  const stopped = wallet.Engine.destroyEngine();
  await control.setChainScenario({ network: 'mainnet', scenario: 'normal' });
  await stopped;
  wallet = await startEngine({ isNew: false });
  await vi.waitFor(() => expect(itemOf(quote)?.status.status).toBe('FAILED'), 30_000);
  expect(await countSent()).toBe(sent);
});

it('ended between the approval and the trade: the trade is not sent later', async () => {
  await chain.mint({ token: usdc.address, to: from, amount: 1_000_000n });
  const quote = await getQuote(sale);
  const sent = await countSent();
  await control.setBlocks({ chainId: 1, blocks: 'manual' });
  void status()
    .submitTx(from, quote, false)
    .catch(() => {});
  await vi.waitFor(() => expect(wallet.read(itemOf(quote)?.approvalTxId ?? '')?.status).toBe('submitted'), 30_000);
  await wallet.Engine.destroyEngine();
  await control.setBlocks({ chainId: 1, blocks: 'instant' });
  wallet = await startEngine({ isNew: false });
  await vi.waitFor(() => expect(itemOf(quote)?.status.status).toBe('FAILED'), 30_000);
  await vi.waitFor(() => expect(wallet.read(itemOf(quote)?.approvalTxId ?? '')?.status).toBe('confirmed'), 30_000);
  await new Promise((resolve) => setTimeout(resolve, 4_000));
  expect(await countSent()).toBe(sent + 1);
});

it('ended right after the trade: it is complete once the chain has it', async () => {
  const quote = await getQuote({});
  await control.setBlocks({ chainId: 1, blocks: 'manual' });
  const { id } = await status().submitTx(from, quote, false);
  expect(itemOf(quote)?.status.status).toBe('PENDING');
  await wallet.Engine.destroyEngine();
  await control.setBlocks({ chainId: 1, blocks: 'instant' });
  wallet = await startEngine({ isNew: false });
  await vi.waitFor(() => expect(itemOf(quote)?.status.status).toBe('COMPLETE'), 30_000);
  expect(status().getBridgeHistoryItemByTxMetaId(id)?.status.srcChain.txHash).toBe(wallet.read(id)?.hash);
});

const toArbitrum = { destChainId: '0xa4b1', destTokenAddress: arbitrumUsdc.address };

it('ended during a bridge transfer: it is followed to its end', async () => {
  await control.setScenario('bridge', 'held');
  const quote = await getQuote(toArbitrum);
  const sent = (await countSent()) + 1;
  await status().submitTx(from, quote, false);
  // The hash is known before the chain has the transaction.
  await vi.waitFor(async () => expect(await countSent()).toBe(sent), 30_000);
  await restart();
  await control.setScenario('bridge', 'normal');
  await vi.waitFor(() => expect(itemOf(quote)?.status.status).toBe('COMPLETE'), 40_000);
  expect(await countSent()).toBe(sent);
});

it('does not call a bridge transfer failed when the service is silent, and resumes it when asked', async () => {
  const quote = await getQuote(toArbitrum);
  await control.setScenario('bridge', 'down');
  const { id } = await status().submitTx(from, quote, false);
  await vi.waitFor(() => expect(itemOf(quote)?.attempts?.counter).toBe(1), 30_000);
  expect(itemOf(quote)?.status.status).toBe('PENDING');
  await control.setScenario('bridge', 'normal');
  status().restartPollingForFailedAttempts({ txMetaId: id });
  await vi.waitFor(() => expect(itemOf(quote)?.status.status).toBe('COMPLETE'), 40_000);
});

it('ends a bridge transfer that could not be carried out in the state that the service reports', async () => {
  await control.setScenario('bridge', 'refunded');
  const quote = await getQuote(toArbitrum);
  await status().submitTx(from, quote, false);
  await vi.waitFor(() => expect(itemOf(quote)?.status.status).toBe('FAILED'), 40_000);
  expect(itemOf(quote)?.status.refund?.txHash).toBeDefined();
});
