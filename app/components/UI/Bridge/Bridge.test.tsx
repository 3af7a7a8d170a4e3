import type { BridgeToken } from '@nembra/bridge-controller';
import { SolScope } from '@nembra/primitives';
import { foreignAssets, puddle, stablecoins, swapContracts } from 'local-world/addresses';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { createPublicClient, erc20Abi, http, parseEther } from 'viem';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { page } from 'vitest/browser';
import { setSlippageUserOverride, setSourceAmount } from '~/actions/bridge';
import { AmountEntrySelectorsIDs as Amount } from '~/components/UI/AmountEntry/testIds';
import { SlippageSelectorsIDs as Slippage } from '~/components/UI/Slippage/testIds';
import { Engine } from '~/core/Engine';
import { EngineService } from '~/core/EngineService';
import { bringMoxelAccountsUpToDate } from '~/core/MoxelAccounts';
import { BRIDGE_NAVIGATORS } from '~/navigation/BridgeNavigator';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { reachability } from '~/platform/reachability';
import { selectBridgeQuotes, selectSlippage } from '~/selectors/bridge';
import { press } from '~/test/gestures';
import { openPayingWallet, withConfirm } from '~/test/openPayingWallet';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { getNativeSourceToken, SwapBridgeNavigationLocation } from '~/util/swaps';
import { openSwaps, type SwapEntry } from './index';
import {
  SwapsBannersSelectorsIDs as Banners,
  getPostTradeSuggestionPillTestId,
  PostTradeBottomSheetTestIds as PostTrade,
  BridgeTokenSelectorSelectorsIDs as Selector,
  BridgeViewSelectorsIDs as View,
  BridgeWarningSheetSelectorsIDs as Warning,
} from './testIds';

const control = controlWorld(worldUrl);
const { usdc, usdt, arbitrumUsdc } = stablecoins;
const USDC: BridgeToken = { ...usdc, chainId: '0x1' };

afterEach(() => control.setScenario('bridge', 'normal'));

/** Opens the swap screen with a wallet whose selected account has coins. */
async function openSwapScreen(entry: Partial<SwapEntry> = {}) {
  const { app, ...paying } = await openPayingWallet({ screens: BRIDGE_NAVIGATORS });
  const { AccountsController } = Engine.context;
  AccountsController.setSelectedAccount(AccountsController.getAccountByAddress(paying.from)!.id);
  const open = () =>
    openSwaps(NavigationHolder.navigation!.navigate, app.store.getState(), {
      location: SwapBridgeNavigationLocation.MainView,
      sourcePage: 'MainView',
      ...entry,
    });
  return { ...paying, store: app.store, open };
}

const shown = (testID: string) => page.getByTestId(testID);
const confirmButton = () => shown(View.CONFIRM_BUTTON);
const trades = () => Object.values(Engine.context.BridgeStatusController.state.txHistory);
/** Polls, because a trade submitted just now may not be in the history yet. */
const expectEnded = (status: string) =>
  expect.poll(() => [...new Set(trades().map((trade) => trade.status.status))]).toEqual([status]);

async function typeAmount(text: string): Promise<void> {
  for (const key of text) await press(Amount.key(key));
}

/** Waits for a quote, closes the keypad, and shows the full quote. */
async function review(): Promise<void> {
  await expect.element(confirmButton()).toHaveTextContent('Review');
  await confirmButton().click();
  await expect.element(confirmButton()).toBeEnabled();
}

const readMinimum = () =>
  Number(
    shown(View.MINIMUM_RECEIVED)
      .element()
      .textContent?.replace(/[^\d.]/g, ''),
  );

it('swaps a coin for a new token, only once for two presses, and swaps all of it back', async () => {
  const { chain, from, readTokenBalance, open } = await openSwapScreen();
  open();
  await typeAmount('1.5');
  await review();
  const minimum = readMinimum();
  const before = await chain.getBalance({ address: from });
  // More is received than quoted.
  await control.run('bridge', 'movePrice', { chainId: 1, token: usdc.address, percent: -1 });
  await confirmButton().dblClick();
  await expect.element(shown(PostTrade.VIEW_ACTIVITY_BUTTON)).toBeVisible();
  await expect.element(page.getByText('Done').first()).toBeVisible();
  await expectEnded('COMPLETE');
  expect(trades()).toHaveLength(1);
  const received = await readTokenBalance(usdc.address, from);
  const text = (Math.floor(Number(received) / 10) / 1e5).toLocaleString('en-US', { maximumFractionDigits: 5 });
  await expect.element(page.getByText(`1.5 ETH to ${text} USDC`)).toBeVisible();
  expect(Number(received) / 1e6).toBeGreaterThanOrEqual(minimum);
  const spent = before - (await chain.getBalance({ address: from }));
  expect(spent).toBeGreaterThanOrEqual(parseEther('1.5'));
  expect(spent).toBeLessThan(parseEther('1.51'));

  await press(PostTrade.CLOSE_BUTTON);
  await press(View.FLIP_BUTTON);
  await page.getByRole('button', { name: 'Max', exact: true }).click();
  await review();
  await confirmButton().click();
  await expect.element(shown(PostTrade.VIEW_ACTIVITY_BUTTON)).toBeVisible();
  await expectEnded('COMPLETE');
  expect(await readTokenBalance(usdc.address, from)).toBe(0n);
  const args = [from, swapContracts.router] as const;
  expect(await chain.readContract({ address: usdc.address, abi: erc20Abi, functionName: 'allowance', args })).toBe(0n);
});

it("bridges an amount typed in the user's currency to a token found by its address", async () => {
  const { from, mint, readTokenBalance, open } = await openSwapScreen({ sourceToken: USDC });
  await mint(usdc.address, 200_000_000n);
  open();
  await press(View.DEST_TOKEN);
  await shown(Selector.SEARCH_INPUT).fill(arbitrumUsdc.address);
  await shown(Selector.token('USDC', '0xa4b1')).click();
  await press(View.FIAT_TOGGLE);
  await typeAmount('50.25');
  await expect.element(shown(View.SOURCE_AMOUNT)).toHaveTextContent('$50.25');
  await review();
  const minimum = readMinimum();
  await confirmButton().click();
  await expect.element(page.getByText('On its way')).toBeVisible();
  await expectEnded('COMPLETE');
  await expect.element(page.getByText('On its way')).not.toBeInTheDocument();
  await expect.element(shown(View.SOURCE_AMOUNT)).toHaveTextContent(/^\$0$/);

  const arbitrum = createPublicClient({ transport: http(`${worldUrl}/chains/42161`) });
  const read = { address: arbitrumUsdc.address, abi: erc20Abi, functionName: 'balanceOf', args: [from] } as const;
  expect(Number(await arbitrum.readContract(read)) / 1e6).toBeGreaterThanOrEqual(minimum);
  const left = Number(await readTokenBalance(usdc.address, from)) / 1e6;
  expect(left).toBeGreaterThan(149);
  expect(left).toBeLessThan(150.5);
});

it('shows enough digits of what a few cents buy', async () => {
  const { mint, open } = await openSwapScreen({ sourceToken: USDC, destToken: getNativeSourceToken('0x1') });
  await mint(usdc.address, 3_000_000n);
  open();
  await typeAmount('0.07');
  await expect.element(shown(View.DEST_AMOUNT)).toHaveTextContent(/^0\.0000\d{3,4}$/);
});

/** Opens the swap screen with an account that has SOL. */
async function openSolanaSwap(destToken: BridgeToken): Promise<void> {
  const { store } = await renderFeature(withConfirm({ screens: BRIDGE_NAVIGATORS }), testWallets.funded);
  await Engine.context.RemoteFeatureFlagController.updateRemoteFeatureFlags();
  await bringMoxelAccountsUpToDate();
  EngineService.flushState();
  openSwaps(NavigationHolder.navigation!.navigate, store.getState(), {
    location: SwapBridgeNavigationLocation.MainView,
    sourcePage: 'MainView',
    sourceToken: getNativeSourceToken(SolScope.Mainnet),
    destToken,
  });
}

it('bridges coins from Solana to Ethereum, as offered by the screen', async () => {
  await openSolanaSwap(getNativeSourceToken('0x1'));
  await typeAmount('1.5');
  await review();
  await confirmButton().dblClick();
  await expectEnded('COMPLETE');
  expect(trades()).toHaveLength(1);
  expect(trades()[0]).toMatchObject({ quote: { srcTokenAmount: expect.stringMatching(/^1[45]\d{8}$/) } });
});

it('swaps the highest possible amount of SOL on Solana', async () => {
  const { address, ...dollar } = foreignAssets.solanaDollar;
  await openSolanaSwap({ ...dollar, address: dollar.assetId, chainId: SolScope.Mainnet });
  const coin = `${SolScope.Mainnet}/slip44:501` as const;
  const readCoins = () =>
    Object.values(Engine.context.MultichainBalancesController.state.balances).find((held) => held[coin])?.[coin];
  await expect.poll(() => Number(readCoins()?.amount)).toBeGreaterThan(1);
  await typeAmount((Number(readCoins()?.amount) - 0.0004).toFixed(6));
  await expect.element(confirmButton()).toHaveTextContent('Keep a little SOL');
  await page.getByRole('button', { name: /^Use .* SOL$/ }).click();
  await review();
  await confirmButton().click();
  await expectEnded('COMPLETE');
  await expect.poll(() => Number(readCoins()?.amount)).toBeLessThan(0.01);
});

const PUDDLE: BridgeToken = { ...puddle, chainId: '0x1' };

it('warns of a suspicious token and of a high price impact, and sends only the quote shown in the sheet', async () => {
  const { chain, from, readTokenBalance, store, open } = await openSwapScreen({ destToken: PUDDLE });
  open();
  await typeAmount('1');
  await review();
  await confirmButton().click();
  await expect.element(shown(Warning.TOKEN_WARNING)).toBeVisible();
  await press(Warning.CANCEL_BUTTON);
  expect(trades()).toEqual([]);

  await confirmButton().click();
  await shown(Warning.CONTINUE_BUTTON).click();
  await expect.element(shown(Warning.PRICE_IMPACT)).toBeVisible();
  // Meanwhile the price impact rises, and a new quote arrives.
  const { BridgeController } = Engine.context;
  const readShown = () => selectBridgeQuotes(store.getState()).activeQuote?.quote.requestId;
  const first = readShown();
  await control.run('bridge', 'movePrice', { chainId: 1, token: puddle.address, percent: 20 });
  await BridgeController.updateBridgeQuoteRequestParams(BridgeController.state.quoteRequest[0]!, {});
  // Between the two quotes there is none.
  await expect.poll(() => readShown() ?? first).not.toBe(first);
  await shown(Warning.CONTINUE_BUTTON).click();
  await expect.element(shown(PostTrade.VIEW_ACTIVITY_BUTTON)).toBeVisible();
  await expectEnded('COMPLETE');
  const [sent] = trades();
  expect(sent!.quote.requestId).not.toBe(first);
  expect(await readTokenBalance(puddle.address, from)).toBeGreaterThanOrEqual(BigInt(sent!.quote.minDestTokenAmount));
  expect(await chain.getTransactionCount({ address: from })).toBe(1);
});

it('explains why a trade cannot be sent, and keeps the typed amount', async () => {
  const { chain, from, open } = await openSwapScreen();
  open();
  await expect.element(confirmButton()).toHaveTextContent('Enter an amount');
  await typeAmount('3');
  await expect.element(confirmButton()).toHaveTextContent('Not enough ETH');
  await press(Amount.key('delete'));
  await control.setScenario('bridge', 'amount-too-low');
  await typeAmount('0.1');
  await expect.element(confirmButton()).toHaveTextContent('No quotes');
  await expect.element(shown(View.NO_QUOTES_BANNER)).toHaveTextContent('too small');
  await expect.element(shown(View.SOURCE_AMOUNT)).toHaveTextContent('0.1');

  // Until a new quote arrives, the one for the earlier amount must not be sent.
  await control.setScenario('bridge', 'normal');
  await typeAmount('5');
  await expect.element(confirmButton()).toHaveTextContent('Review');
  await control.setScenario('bridge', 'silent', { only: 'getQuote' });
  await typeAmount('2');
  await expect.element(shown(View.RATE)).not.toBeInTheDocument();
  await expect.element(confirmButton()).toBeDisabled();
  expect(trades()).toEqual([]);
  expect(await chain.getTransactionCount({ address: from })).toBe(0);

  await control.setScenario('bridge', 'no-price');
  await typeAmount('1');
  await review();
  await confirmButton().click();
  await expect.element(shown(Warning.MISSING_PRICE)).toBeVisible();
  await press(Warning.CANCEL_BUTTON);
  expect(trades()).toEqual([]);
});

it('warns of a token that could not be checked, and does not try to send a balance that is gone meanwhile', async () => {
  const { chain, from, open } = await openSwapScreen();
  onTestFinished(async () => {
    await control.setScenario('tokens', 'normal');
  });
  await control.setScenario('tokens', 'down');
  open();
  await typeAmount('1.5');
  await review();
  await confirmButton().click();
  await expect.element(shown(Warning.TOKEN_WARNING)).toHaveTextContent("couldn't be checked");
  await chain.setBalance({ address: from, value: parseEther('1') });
  // The wallet reads the balance again only at the next block.
  await chain.mine({ blocks: 1 });
  await shown(Warning.CONTINUE_BUTTON).click();
  await expect.element(page.getByText('Not enough ETH').first()).toBeVisible();
  expect(trades()).toEqual([]);
});

it('marks a token that is not listed as unverified, and asks before it is bought', async () => {
  const { open } = await openSwapScreen({ destToken: { ...usdt, chainId: '0x1' } });
  onTestFinished(async () => {
    await control.setScenario('tokens', 'normal');
  });
  await control.setScenario('tokens', 'empty');
  // The token is in the user's list, but only because a site suggested it.
  const { AccountsController, AssetsController } = Engine.context;
  const info = { ...usdt, aggregators: [], occurrences: 0 };
  await AssetsController.addCustomAsset(
    AccountsController.getSelectedAccount().id,
    `eip155:1/erc20:${usdt.address}`,
    info,
  );
  open();
  await expect.element(shown(Banners.TOKEN_WARNING)).toHaveTextContent(usdt.address);
  await typeAmount('0.5');
  await review();
  await confirmButton().click();
  await expect.element(shown(Warning.TOKEN_WARNING)).toHaveTextContent('Not verified');
  expect(trades()).toEqual([]);
});

it('sells all of a coin if the fee is part of the trade, and then opens a suggested trade', async () => {
  const { chain, from, open } = await openSwapScreen();
  await chain.setBalance({ address: from, value: parseEther('2.512345678901234567') });
  open();
  await page.getByRole('button', { name: 'Max', exact: true }).click();
  // The card has no room for the last digits, but they are sold too.
  await expect.element(shown(View.SOURCE_AMOUNT)).toHaveTextContent(/^2.5123456789012345$/);
  await review();
  await confirmButton().click();
  await expect.element(shown(PostTrade.VIEW_ACTIVITY_BUTTON)).toBeVisible();
  await expectEnded('COMPLETE');
  expect(await chain.getBalance({ address: from })).toBe(0n);

  await shown(getPostTradeSuggestionPillTestId('eip155:56/slip44:714')).click();
  await expect.element(shown(PostTrade.VIEW_ACTIVITY_BUTTON)).not.toBeInTheDocument();
  await expect.element(shown(View.DEST_TOKEN)).toHaveTextContent('BNB');
  await expect.element(shown(View.SOURCE_TOKEN)).toHaveTextContent('ETH');
  await expect.element(confirmButton()).toHaveTextContent('Enter an amount');
});

it('says after the unlock that a trade was not sent because the wallet was locked during its approval', async () => {
  const { mint, open } = await openSwapScreen({ sourceToken: USDC });
  await mint(usdc.address, 200_000_000n);
  open();
  await typeAmount('100');
  await review();
  await control.setBlocks({ chainId: 1, blocks: 'manual' });
  onTestFinished(async () => void (await control.setBlocks({ chainId: 1, blocks: 'instant' })));
  await confirmButton().click();
  const { KeyringController, TransactionController } = Engine.context;
  await expect.poll(() => TransactionController.state.transactions.at(-1)?.status).toBe('submitted');
  await KeyringController.setLocked();
  await control.setBlocks({ chainId: 1, blocks: 'instant' });
  await expectEnded('FAILED');
  const reason = page.getByText('Your money is safe');
  expect(reason.elements()).toEqual([]);
  await KeyringController.submitPassword(testWallets.new.password);
  await expect.element(reason).toBeVisible();
});

it('tells how a swap has ended if its sheet was closed before', async () => {
  onTestFinished(async () => void (await control.setScenario('vigilo', 'normal')));
  // Without a relay, the account sends the swap itself.
  await control.setScenario('vigilo', 'down');
  const { open } = await openSwapScreen();
  open();
  await typeAmount('1.5');
  await review();
  await control.setBlocks({ chainId: 1, blocks: 'manual' });
  onTestFinished(async () => void (await control.setBlocks({ chainId: 1, blocks: 'instant' })));
  await confirmButton().click();
  await press(PostTrade.CLOSE_BUTTON);
  await expect.element(shown(PostTrade.VIEW_ACTIVITY_BUTTON)).not.toBeInTheDocument();
  await control.setBlocks({ chainId: 1, blocks: 'instant' });
  await expect.element(page.getByText('Transaction complete')).toBeVisible();
});

it("swaps from an account that runs another wallet's code", async () => {
  const { chain, from, readTokenBalance, open } = await openSwapScreen();
  await chain.setCode({ address: from, bytecode: `0xef0100${'5e'.repeat(20)}` });
  open();
  await typeAmount('1.5');
  await review();
  const minimum = readMinimum();
  await confirmButton().click();
  await expect.element(shown(PostTrade.VIEW_ACTIVITY_BUTTON)).toBeVisible();
  await expectEnded('COMPLETE');
  expect(Number(await readTokenBalance(usdc.address, from)) / 1e6).toBeGreaterThanOrEqual(minimum);
});

it('bridges to another account if this one has no address on the other network', async () => {
  const { open } = await openSwapScreen({
    sourceToken: getNativeSourceToken('0x1'),
    destToken: getNativeSourceToken(SolScope.Mainnet),
  });
  await bringMoxelAccountsUpToDate();
  open();
  await typeAmount('0.5');
  await expect.element(confirmButton()).toHaveTextContent('No account on this network');
  await press(`${View.RECIPIENT}-edit`);
  await page.getByText('Account 1').click();
  await confirmButton().click();
  await expectEnded('COMPLETE');
});

it('takes a custom slippage as it is typed, in place of the one before', async () => {
  const { store, open } = await openSwapScreen();
  open();
  store.dispatch(setSlippageUserOverride('0.5'));
  const { MODALS } = RouteNames.BRIDGE;
  NavigationHolder.navigation?.navigate(MODALS.ROOT, { screen: MODALS.CUSTOM_SLIPPAGE_MODAL });
  await expect.element(shown(Slippage.VALUE)).toHaveTextContent('0.5%');
  for (const key of '1.25') await shown(Slippage.CUSTOM_SHEET).getByTestId(Amount.key(key)).click();
  await expect.element(shown(Slippage.VALUE)).toHaveTextContent(/^1.25%$/);
  await shown(Slippage.CONFIRM_BUTTON).click();
  await expect.poll(() => selectSlippage(store.getState())).toBe('1.25');
});

it('reports a failed bridge, and fills in the trade again', async () => {
  const { open } = await openSwapScreen({
    sourceToken: getNativeSourceToken('0x1'),
    destToken: { ...arbitrumUsdc, chainId: '0xa4b1' },
  });
  open();
  await control.setScenario('bridge', 'refunded');
  await typeAmount('0.5');
  await review();
  await confirmButton().click();
  await shown(PostTrade.TRY_AGAIN_BUTTON).click();
  await expectEnded('FAILED');
  await expect.element(shown(View.SOURCE_AMOUNT)).toHaveTextContent('0.5');
  await control.setScenario('bridge', 'normal');
  await expect.element(confirmButton()).toHaveTextContent('Confirm bridge');
  await confirmButton().click();
  await expect.poll(() => trades().map((trade) => trade.status.status)).toEqual(['FAILED', 'COMPLETE']);

  // If another account is selected while the sheet is open, the trade must not be filled in for it.
  await press(PostTrade.CLOSE_BUTTON);
  await control.setScenario('bridge', 'refunded');
  await typeAmount('0.4');
  await review();
  await confirmButton().click();
  await expect.element(shown(PostTrade.TRY_AGAIN_BUTTON)).toBeVisible();
  const { AccountsController } = Engine.context;
  AccountsController.setSelectedAccount(AccountsController.getAccountByAddress(testWallets.new.addresses[0])!.id);
  await press(PostTrade.TRY_AGAIN_BUTTON);
  await expect.element(shown(View.SOURCE_TOKEN)).toHaveTextContent('ETH');
  await expect.element(confirmButton()).toHaveTextContent('Enter an amount');
});

it('sends the quote that was confirmed even if newer ones arrive, and reports an error if the inputs have changed', async () => {
  const { store, open } = await openSwapScreen();
  const pressAnd = (meanwhile: () => void) => {
    (confirmButton().element() as HTMLElement).click();
    meanwhile();
  };
  open();
  await typeAmount('1.5');
  await review();
  pressAnd(() => store.dispatch(setSourceAmount('1.4')));
  await expect.element(page.getByText("The trade wasn't sent")).toBeVisible();
  expect(trades()).toEqual([]);

  await expect.element(confirmButton()).toBeEnabled();
  const { BridgeController } = Engine.context;
  const { activeQuote } = selectBridgeQuotes(store.getState());
  pressAnd(() => void BridgeController.updateBridgeQuoteRequestParams(BridgeController.state.quoteRequest[0]!, {}));
  await expect.poll(() => trades().map(({ quote }) => quote.requestId)).toEqual([activeQuote!.quote.requestId]);
  await expectEnded('COMPLETE');
});

const overrideFlag = (flag: string, value?: unknown) => control.run('flags', 'override', { flag, value });

it('follows the variants of its A/B tests, refuses an old quote, and pauses while offline', async () => {
  const flags = {
    swapsSWAPS4135AbtestNumpadQuickAmounts: 'treatment',
    swapsSWAPS4242AbtestTokenSelectorBalanceLayout: 'treatment',
    bridgeConfigV2: { refreshRate: 2000, maxRefreshCount: 1 },
  };
  onTestFinished(async () => {
    vi.restoreAllMocks();
    for (const flag of Object.keys(flags)) await overrideFlag(flag);
  });
  for (const [flag, value] of Object.entries(flags)) await overrideFlag(flag, value);
  const watch = vi.spyOn(reachability, 'subscribe');
  const { open } = await openSwapScreen();
  open();
  await page.getByRole('button', { name: '90%', exact: true }).click();
  await expect.element(shown(View.SOURCE_AMOUNT)).toHaveTextContent('2.25');
  await expect.element(confirmButton()).toHaveTextContent('Get a new quote');
  // The new quote expires after two seconds as well.
  await Promise.all([expect.element(confirmButton()).toHaveTextContent('Review'), confirmButton().click()]);
  expect(trades()).toEqual([]);

  await press(View.SOURCE_TOKEN);
  const coin = shown(Selector.token('ETH', '0x1'));
  await expect.element(coin).toHaveTextContent(/2\.5\$/);
  await coin.click();
  for (const [listener] of watch.mock.calls) listener(false);
  await expect.element(confirmButton()).toHaveTextContent("You're offline");
  await expect.element(shown(View.SOURCE_AMOUNT)).toHaveTextContent('2.25');
});
