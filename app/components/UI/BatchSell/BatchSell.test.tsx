import { type BridgeQuoteRequest, FeatureId, RequestStatus } from '@nembra/bridge-controller';
import { stablecoins, tokens } from 'local-world/addresses';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { createPublicClient, createTestClient, erc20Abi, http, parseEther } from 'viem';
import { afterAll, beforeAll, expect, it, onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import { setBatchSellSourceTokenAmount } from '~/actions/bridge';
import { HighRateAlertModalSelectorsIDs, BridgeViewSelectorsIDs as Swap } from '~/components/UI/Bridge/testIds';
import { QuickBuyToasts } from '~/components/UI/QuickBuy';
import { Engine } from '~/core/Engine';
import { BRIDGE_NAVIGATORS } from '~/navigation/BridgeNavigator';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { connect } from '~/test/connect';
import { expectRoute } from '~/test/currentRoute';
import { mintToken } from '~/test/mintToken';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { getAssetIdOfBridgeToken } from '~/util/swaps';
import { getVigiloClient } from '~/util/transactions';
import {
  BatchSellFinalReviewModalSelectorsIDs as Final,
  BatchSellReviewSelectorsIDs as Review,
  BatchSellTokenSelectSelectorsIDs as Select,
} from './testIds';

const { BRIDGE } = RouteNames;
const [wallet] = testWallets.funded.addresses;
const control = controlWorld(worldUrl);
const transport = http(`${worldUrl}/chains/1`);
const chain = createPublicClient({ transport });
const balanceOf = (address: `0x${string}`) =>
  chain.readContract({ address, abi: erc20Abi, functionName: 'balanceOf', args: [wallet] });

// The tests of other files use the tokens of this wallet too, so it gets back what was sold.
const sold = [tokens.coin.address, tokens.dollar.address];
let held: bigint[];
beforeAll(async () => {
  held = await Promise.all(sold.map(balanceOf));
});
afterAll(async () => {
  for (const [index, address] of sold.entries()) {
    await mintToken(connect(1), { address, to: wallet, amount: held[index]! - (await balanceOf(address)) });
  }
});

it('leaves its tokens to the swap screen from which the user came, if a swap was opened for a single token', async () => {
  await renderFeature({ screens: BRIDGE_NAVIGATORS }, testWallets.funded);
  NavigationHolder.navigation?.navigate(BRIDGE.ROOT, { screen: BRIDGE.BRIDGE_VIEW });
  const source = page.getByTestId(Swap.SOURCE_TOKEN);
  await expect.element(source).toHaveTextContent('ETH');
  await page.getByTestId(Swap.SELL_SEVERAL).click();
  await page.getByTestId(`${Select.TOKEN_ROW}-LCOIN`).click();
  await page.getByTestId(Select.NEXT_BUTTON).click();
  await page.getByTestId(HighRateAlertModalSelectorsIDs.SWAP_INSTEAD_BUTTON).click();
  await expect.element(source.last()).toHaveTextContent('LCOIN');
  NavigationHolder.navigation?.goBack();
  await expectRoute(BRIDGE.BATCH_SELL_TOKEN_SELECT);
  NavigationHolder.navigation?.goBack();
  await expect.element(source).toHaveTextContent('ETH');
});

it('does not say that nothing was sold if only the first token was', async () => {
  onTestFinished(async () => {
    await control.setScenario('vigilo', 'normal');
    await control.setBlocks({ chainId: 1, blocks: 'paced' });
  });
  // Without a relay, the trades of an account that is not upgraded are sent one by one.
  await createTestClient({ mode: 'anvil', transport }).setCode({ address: wallet, bytecode: '0x' });
  await control.setScenario('vigilo', 'down');
  const { store } = await openReview([tokens.coin, tokens.dollar]);
  for (const token of [tokens.coin, tokens.dollar]) {
    const assetId = getAssetIdOfBridgeToken({ ...token, chainId: '0x1' })!;
    store.dispatch(setBatchSellSourceTokenAmount({ assetId, amount: '100' }));
  }
  const before = await Promise.all([tokens.coin.address, tokens.dollar.address].map(balanceOf));
  await press(Review.REVIEW_BUTTON);
  // Nothing is mined before the price falls. Otherwise a busy machine could sell both tokens before that.
  await control.setBlocks({ chainId: 1, blocks: 'manual' });
  await press(Final.SELL_ALL_BUTTON);
  const hasBegun = () =>
    Engine.context.TransactionController.state.transactions.some(({ type }) => type === 'swapApproval');
  await expect.poll(hasBegun).toBe(true);
  await control.run('bridge', 'movePrice', { chainId: 1, token: tokens.dollar.address, percent: -10 });
  await control.setBlocks({ chainId: 1, blocks: 'paced' });
  await expect.element(page.getByText('Not everything was sold')).toBeVisible();
  const after = await Promise.all([tokens.coin.address, tokens.dollar.address].map(balanceOf));
  expect(before.map((held, index) => held - after[index]!)).toEqual([parseEther('100'), 0n]);
});

it('offers renewed quotes only once they can be sold', async () => {
  await openReview([tokens.coin, tokens.dollar]);
  await press(Review.REVIEW_BUTTON);
  const sell = page.getByTestId(Final.SELL_ALL_BUTTON);
  await expect.element(sell).toBeEnabled();
  const { BridgeController } = Engine.context;
  const offers: (RequestStatus | null)[] = [];
  const observer = new MutationObserver(() => {
    if (!sell.element().ariaDisabled) offers.push(BridgeController.state.batchSellTradesLoadingStatus);
  });
  observer.observe(sell.element(), { attributeFilter: ['aria-disabled'] });
  const quoteRequests = BridgeController.state.quoteRequest as BridgeQuoteRequest[];
  BridgeController.stopAllPolling();
  BridgeController.startPolling({ quoteRequests, context: { feature_id: FeatureId.BATCH_SELL } });
  await expect.poll(() => offers).toContain(RequestStatus.FETCHED);
  expect(offers).toEqual([RequestStatus.FETCHED]);
});

it('learns without a visit to the swap screen that a relay can take the network fee from the proceeds', async () => {
  const value = { '0x1': { isActive: true, batchStatusPollingInterval: 1000 } };
  await control.run('flags', 'override', { flag: 'smartTransactionsNetworks', value });
  await control.run('vigilo', 'offer', { chainId: 1, sendBundle: true });
  getVigiloClient().refresh();
  onTestFinished(async () => {
    await control.run('flags', 'forgetOverrides', {});
    await control.run('vigilo', 'offer', { chainId: 1, sendBundle: false });
    getVigiloClient().refresh();
  });
  const { store } = await openReview([tokens.coin, tokens.dollar]);
  await Engine.context.RemoteFeatureFlagController.updateRemoteFeatureFlags();
  await expect.poll(() => store.getState().bridge.isGasIncludedSTXSendBundleSupported).toBe(true);
});

it('sells several tokens at once after a sudden price change, and keeps the one without a quote', async () => {
  const held = [tokens.coin, tokens.dollar, tokens.ticket].map(({ address }) => address);
  const before = await Promise.all([...held, stablecoins.usdc.address].map(balanceOf));
  await openReview([tokens.coin, tokens.dollar, tokens.ticket]);
  await press(Review.REVIEW_BUTTON);
  const sell = page.getByTestId(Final.SELL_ALL_BUTTON);
  const { BridgeController } = Engine.context;
  // Stop renewing the quotes, or they would contain the new price before the next two steps.
  BridgeController.stopAllPolling();
  await expect.element(sell).toBeEnabled();
  const readQuotes = () => BridgeController.state.quotes.map(({ quote }) => quote.requestId);
  const old = readQuotes();
  const move = { chainId: 1, token: tokens.coin.address, percent: -10 };
  await control.run('bridge', 'movePrice', move);
  await sell.click();
  await expect.element(page.getByText(/^Nothing was sold/)).toBeVisible();
  expect(await Promise.all([...held, stablecoins.usdc.address].map(balanceOf))).toEqual(before);
  // New quotes arrive automatically.
  await expect.poll(readQuotes).not.toEqual(expect.arrayContaining(old));
  await expect.poll(readQuotes).toHaveLength(old.length);
  await expect.element(sell).toBeEnabled();
  await sell.dblClick();
  await expect.element(page.getByText('LCOIN, LUSD sold')).toBeVisible();
  const after = await Promise.all([...held, stablecoins.usdc.address].map(balanceOf));
  expect([after[0], after[1], after[2]]).toEqual([0n, 0n, before[2]]);
  expect(after[3]! - before[3]!).toBeGreaterThan(5_000_000_000n);
  const { txHistory } = Engine.context.BridgeStatusController.state;
  expect(Object.values(txHistory).filter(({ status }) => status.status === 'COMPLETE')).toHaveLength(2);
});

async function openReview(sold: readonly { symbol: string }[]) {
  await chain.getBlockNumber();
  const app = await renderFeature({ screens: BRIDGE_NAVIGATORS, hosts: <QuickBuyToasts /> }, testWallets.funded);
  NavigationHolder.navigation?.navigate(BRIDGE.ROOT, { screen: BRIDGE.BATCH_SELL_TOKEN_SELECT });
  await expect.element(page.getByTestId(`${Select.TOKEN_ROW}-LCOIN`)).toBeVisible();
  for (const { symbol } of sold) await page.getByTestId(`${Select.TOKEN_ROW}-${symbol}`).click();
  await page.getByTestId(Select.NEXT_BUTTON).click();
  return app;
}

async function press(testID: string): Promise<void> {
  await expect.element(page.getByTestId(testID)).toBeEnabled();
  await page.getByTestId(testID).click();
}
