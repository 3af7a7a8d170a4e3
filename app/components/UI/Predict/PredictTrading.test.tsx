import { correctedNow } from '@nembra/controller-host';
import {
  PREDICT_ERROR_CODES,
  type PredictPositionRecord,
  type PredictTransactionStatusChange,
  Side,
} from '@nembra/predict-controller';
import { type Hex, ZERO_ADDRESS } from '@nembra/primitives';
import { controlWorld } from 'local-world/control';
import {
  createPublicClient,
  createTestClient,
  erc20Abi,
  http,
  parseAbi,
  parseEther,
  publicActions,
  walletActions,
  zeroHash,
} from 'viem';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { ToastOptions } from '~/component-library/components/Toast';
import { ACTIVITY_SCREENS, ActivityTab } from '~/components/UI/Activity/routes';
import { ActivityDetailsSelectorsIDs } from '~/components/UI/Activity/testIds';
import { Keys } from '~/components/UI/AmountEntry';
import { AmountEntrySelectorsIDs as keys } from '~/components/UI/AmountEntry/testIds';
import { PAY_SCREENS } from '~/components/UI/TransactionPay/routes';
import { PayWithSheetTestIds, TransactionPayComponentIDs as pay } from '~/components/UI/TransactionPay/testIds';
import { Engine } from '~/core/Engine';
import { reactQueryService } from '~/core/ReactQueryService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { ConfirmationSelectorsIDs } from '~/screens/Confirmations/testIds';
import { selectPredictEnabledFlag } from '~/selectors/featureFlagController/predict';
import { ACTIVITY_TABLES } from '~/tables/activity';
import { CONFIRM_TABLES } from '~/tables/confirm';
import { PAY_TABLES } from '~/tables/pay';
import { openPayingWallet } from '~/test/openPayingWallet';
import { pressAtRenewal } from '~/test/pressAtRenewal';
import { worldUrl } from '~/test/worldUrl';
import { PredictToastBridge } from './index';
import { PredictActivityDetailsSelectorsIDs } from './modals/ActivityDetailsScreen';
import { PREDICT_UNAVAILABLE_TEST_IDS } from './modals/PredictUnavailableModal';
import {
  PredictBuyPreviewSelectorsIDs as buy,
  PREDICT_ORDER_WAIT_TEST_ID,
  PredictSellPreviewSelectorsIDs as sell,
} from './order/testIds';
import { PREDICT_BALANCE_TEST_IDS, PREDICT_PORTFOLIO_TEST_IDS as portfolio } from './portfolio/testIds';
import { PredictPositionsListSelectorsIDs } from './positions/PredictPositionsView';
import { refreshPredictAccount } from './queries/refreshPredictAccount';
import { PREDICT_SCREENS } from './routes';
import { PREDICT_ON_ITS_WAY_TEST_ID, PredictHomeSelectorsIDs, PredictSearchSelectorsIDs } from './testIds';
import { tellOfPredictChange } from './toasts/usePredictToastRegistrations';

const { PREDICT } = RouteNames;
/** Any unused route: the activity tab is not part of this test. */
const ACTIVITY = RouteNames.EARN.ROOT;
const SOON = { timeout: 45_000 };
const USDCE = '0x2791Bca1f2de4661ED88A30C99A7a9449Aa84174';
const OUTCOME_TOKENS = '0x4D97DCd97eC945f40cF65F87097ACe5EA0476045';
const control = controlWorld(worldUrl);
const at = (testId: string | RegExp) => page.getByTestId(testId).last();
const open = (screen: string, params?: object) =>
  NavigationHolder.navigation?.navigate(PREDICT.ROOT, { screen, params });

afterEach(() => control.setScenario('polymarket', 'normal'));

/** Opens the feature for a user who only holds ether on Ethereum. */
async function openBettor({
  dollars,
  region = 'served',
  isOldUser = false,
}: {
  dollars?: string;
  region?: 'served' | 'refused' | 'unknown';
  isOldUser?: boolean;
} = {}) {
  const { app, from } = await openPayingWallet({
    screens: { ...PREDICT_SCREENS, ...ACTIVITY_SCREENS, [ACTIVITY]: { getComponent: () => ActivityTab } },
    rootScreens: PAY_SCREENS,
    hosts: <PredictToastBridge />,
    tables: { activity: () => ACTIVITY_TABLES, confirm: () => CONFIRM_TABLES, pay: () => PAY_TABLES },
  });
  const { AccountsController, AccountTreeController, AssetsController, PredictController } = Engine.context;
  const account = AccountsController.getAccountByAddress(from)!;
  await AssetsController.getAssets([account], { chainIds: ['eip155:1'], forceUpdate: true });
  const { wallets } = AccountTreeController.state.accountTree;
  const groups = Object.values(wallets).flatMap((wallet) => Object.values(wallet.groups));
  AccountTreeController.setSelectedAccountGroup(groups.find(({ accounts }) => accounts.includes(account.id))!.id);
  await expect.poll(() => selectPredictEnabledFlag(app.store.getState()), SOON).toBe(true);
  if (isOldUser) {
    await control.run('polymarket', 'makeSafeUser', { owner: from, dollars: dollars ?? '0' });
    // The transactions of a Safe wallet are sent by its owner, who needs gas.
    const polygon = createTestClient({ mode: 'anvil', transport: http(`${worldUrl}/chains/137`) });
    await polygon.setBalance({ address: from as Hex, value: parseEther('5') });
  }
  open(PREDICT.MARKET_LIST);
  if (region !== 'unknown') {
    await expect.poll(() => PredictController.state.eligibility.country, SOON).toBeTruthy();
    expect(PredictController.state.eligibility.eligible).toBe(region === 'served');
  }
  if (dollars && !isOldUser) {
    const { address: wallet } = await PredictController.getAccountState();
    await control.run('polymarket', 'credit', { wallet, dollars });
    refreshPredictAccount();
  }
  return { from: from as Hex, PredictController };
}

/** Selects another account, and returns a function that selects the first one again. */
function selectOther(): () => void {
  const { AccountTreeController } = Engine.context;
  const { accountTree, selectedAccountGroup: own } = AccountTreeController.state;
  const groups = Object.values(accountTree.wallets).flatMap((wallet) => Object.values(wallet.groups));
  AccountTreeController.setSelectedAccountGroup(groups.find(({ id }) => id !== own)!.id);
  return () => void (own && AccountTreeController.setSelectedAccountGroup(own));
}

async function openMarket(marketId: string) {
  const { outcomes } = await Engine.context.PredictController.getMarket({ marketId });
  open(PREDICT.MARKET_DETAILS, { marketId });
  return outcomes[0]!;
}

it.each([
  { kind: 'a new wallet, without fees', isOldUser: false, fees: 0 },
  { kind: 'an older wallet, with fees', isOldUser: true, fees: 0.8 },
])(
  'buys for the shown amount, only once, and cashes out: $kind',
  async ({ isOldUser, fees }) => {
    const { from, PredictController } = await openBettor({ dollars: '100', isOldUser });
    const { AccountsController, RewardsController } = Engine.context;
    const { tokens } = await openMarket('20005');
    // Only now: opted in earlier, the user would see a rewards offer on the way here.
    await RewardsController.optIn([AccountsController.getAccountByAddress(from)!]);
    await control.run('polymarket', 'setPrice', { market: tokens[0]!.id, price: 0.24 });
    await at('predict-bet-buttons-yes').click(SOON);
    await at('predict-quick-amount-20').click();
    await expect.element(at(buy.TOTAL), SOON).toHaveTextContent(`$${(20 + fees).toFixed(2)}`);
    // Only the wallet's own part of the fees earns points.
    if (fees > 0) await expect.element(at(buy.POINTS), SOON).toHaveTextContent('Earns about 44 points');
    else expect(page.getByTestId(buy.POINTS).elements()).toEqual([]);
    await expect.element(at(buy.TO_LOSE)).toHaveTextContent(`You lose $${(20 + fees).toFixed(2)}`);
    await expect.element(at(buy.TO_WIN)).toHaveTextContent('To win $80.00');
    const button = at(buy.PLACE_BET_BUTTON);
    await expect.element(button, SOON).toBeEnabled();
    await expect.element(button).toHaveTextContent(`${tokens[0]!.title} · 25¢`);
    await button.dblClick();
    await expect.element(page.getByText('You bet $20.00'), SOON).toBeVisible();
    const [position, ...others] = await PredictController.getPositions();
    expect(others).toEqual([]);
    expect(position).toMatchObject({ outcomeTokenId: tokens[0]!.id, size: 80 });
    expect(100 - (await PredictController.getBalance())).toBeCloseTo(20 + fees, 5);

    await page.getByRole('tab', { name: 'Positions' }).last().click(SOON);
    await at('predict-picks-cash-out-button').click(SOON);
    await expect.element(at(sell.VALUE), SOON).toHaveTextContent('$');
    const offered = at(sell.VALUE).element().textContent;
    await at(sell.CASH_OUT_BUTTON).click();
    await expect.element(page.getByText('Cashed out').last(), SOON).toBeVisible();
    await expect.poll(async () => (await PredictController.getPositions()).length, SOON).toBe(0);

    open(PREDICT.POSITIONS);
    await page.getByRole('tab', { name: 'History' }).last().click(SOON);
    const details = at(PredictActivityDetailsSelectorsIDs.CONTAINER);
    await page.getByText('Cashed out at').last().click(SOON);
    await expect.element(details, SOON).toHaveTextContent(offered);
    NavigationHolder.navigation?.goBack();
    await expect.element(page.getByTestId(PredictActivityDetailsSelectorsIDs.CONTAINER)).not.toBeInTheDocument();
    await page.getByText('-$20.00').last().click(SOON);
    await expect.element(details, SOON).toHaveTextContent('Shares80');
    if (fees > 0) await expect.element(details, SOON).toHaveTextContent('Fees$0.80Total$20.80');
    else await expect.element(details).not.toHaveTextContent('Fees');
  },
  180_000,
);

const confirm = async () => {
  const button = page.getByTestId(ConfirmationSelectorsIDs.CONFIRM_BUTTON);
  await expect.element(button, SOON).toBeEnabled();
  await button.click();
};
const typeAmount = async (digits: string) => {
  for (const digit of digits) await at(keys.key(digit)).click(SOON);
};

const readDollars = (testId: string) => Number(/\$([\d,.]*\d)/.exec(at(testId).element().textContent)?.[1]);

/** Bets twenty dollars with the given button, and returns the total that the sheet showed. */
async function betTwenty(button: string, terms = /a gain of/): Promise<number> {
  await at(button).click(SOON);
  await at('predict-quick-amount-20').click();
  await expect.element(at(buy.SHEET)).toHaveTextContent(terms);
  await expect.element(at(buy.PLACE_BET_BUTTON), SOON).toBeEnabled();
  // Until the balance has loaded, the button suggests another payment method.
  await expect.element(at(buy.PLACE_BET_BUTTON), SOON).toHaveTextContent('¢');
  const total = readDollars(buy.TOTAL);
  await at(buy.PLACE_BET_BUTTON).click();
  await expect.poll(() => page.getByTestId(buy.SHEET).elements().length, SOON).toBe(0);
  return total;
}

it('deposits, bets on a market from the search and on a game, cashes out, claims and withdraws everything', async () => {
  const { from, PredictController } = await openBettor();
  await at(portfolio.ACTION_ADD_FUNDS).click(SOON);
  await typeAmount('100');
  await page.getByRole('button', { name: 'Continue' }).click(SOON);
  await confirm();
  await expect.element(page.getByText('Funds added'), SOON).toBeVisible();
  const deposited = await PredictController.getBalance();
  expect(deposited).toBeGreaterThanOrEqual(100);
  await expect.element(at(portfolio.PRIMARY_VALUE), SOON).toHaveTextContent('100.');

  await at(PredictHomeSelectorsIDs.SEARCH_BUTTON).click();
  await at(PredictSearchSelectorsIDs.FIELD).fill('lighthouse');
  await at('predict-market-card-20701-open').click(SOON);
  let expected = deposited - (await betTwenty('predict-bet-buttons-yes'));
  const { outcomes } = await PredictController.getMarket({ marketId: '30001' });
  const spread = outcomes.find(({ sportsMarketType }) => sportsMarketType === 'spreads')!;
  const [side] = spread.tokens;
  open(PREDICT.MARKET_DETAILS, { marketId: '30001' });
  expected -= await betTwenty(`predict-sport-outcome-card-buy-${side!.id}`);
  const positions = await PredictController.getPositions();
  const won = positions.find(({ outcomeTokenId }) => outcomeTokenId === side!.id)!;
  expect(positions).toHaveLength(2);

  open(PREDICT.POSITIONS);
  const rows = at(PredictPositionsListSelectorsIDs.LIST).getByTestId(/^predict-position-/);
  await expect.poll(() => rows.elements().length, SOON).toBe(2);
  await rows.filter({ hasText: 'lighthouse' }).click();
  await at('predict-picks-cash-out-button').click(SOON);
  await expect.element(at(sell.VALUE), SOON).toHaveTextContent('$');
  expected += readDollars(sell.VALUE);
  await at(sell.CASH_OUT_BUTTON).click();
  await expect.element(page.getByText('Cashed out').last(), SOON).toBeVisible();

  // Without a manual refresh: the winnings have to appear by themselves.
  open(PREDICT.POSITIONS);
  await expect.poll(() => rows.elements().length, SOON).toBe(1);
  await control.run('polymarket', 'resolve', { market: side!.id, winner: 0 });
  await expect.element(at(portfolio.CLAIM_BUTTON), SOON).toHaveTextContent('Claim $');
  await at(portfolio.CLAIM_BUTTON).click();
  await expect.element(at('predict-claim-amount'), SOON).toHaveTextContent('$');
  const { getPositions } = PredictController;
  let answer = () => {};
  const venue = new Promise<void>((resolve) => (answer = resolve));
  const read = vi.spyOn(PredictController, 'getPositions');
  read.mockImplementation((params) => venue.then(() => getPositions.call(PredictController, params)));
  await confirm();
  await expect.element(page.getByText('Winnings claimed'), SOON).toBeVisible();
  // Until the positions have been read again, the claim cannot be repeated.
  await expect.element(at(portfolio.CLAIM_BUTTON)).toBeDisabled();
  answer();
  await expect.poll(() => page.getByTestId(portfolio.CLAIM_BUTTON).elements().length, SOON).toBe(0);
  expected += won.size;
  const all = await PredictController.getBalance();
  expect(Math.abs(all - expected)).toBeLessThan(0.03);
  await page.getByRole('tab', { name: 'History' }).last().click();
  for (const text of ['Claimed winnings', 'Cashed out at']) {
    await expect.element(page.getByText(text).last(), SOON).toBeVisible();
  }

  // Both the wallet and the venue record these actions, and each must be listed only once.
  NavigationHolder.navigation?.navigate(ACTIVITY);
  const entries = page.getByTestId(/^transaction-item-/);
  const titles = () =>
    page
      .getByTestId(/^activity-title-/)
      .elements()
      .map(({ textContent }) => textContent)
      .filter((title) => /predict|claim|cash/i.test(title ?? ''));
  // Sorted, because a wrong phone clock changes the order of the wallet's own entries among the venue's.
  const kinds = ['Added to Predict', 'Cashed out', 'Prediction placed', 'Prediction placed', 'Winnings claimed'];
  await expect.poll(() => titles().sort(), SOON).toEqual(kinds);
  // Ether has paid for it: no dollars of the venue's have left the account.
  await expect.element(entries.filter({ hasText: 'Added to Predict' })).toHaveTextContent(/paid with ETH\s*100 USDC/);

  const chain = createPublicClient({ transport: http(`${worldUrl}/chains/1`) });
  const held = await chain.getBalance({ address: from });
  open(PREDICT.MARKET_LIST);
  await at(portfolio.ACTION_WITHDRAW).click(SOON);
  await page.getByRole('button', { name: 'Max' }).click(SOON);
  // "Max" must stay the balance of the account that started the withdrawal.
  const selectOwn = selectOther();
  await expect.poll(() => Object.keys(PredictController.state.balances).length, SOON).toBe(2);
  await at(pay.PAY_WITH_ROW).click();
  await page.getByTestId(PayWithSheetTestIds.OTHER_TOKENS).click(SOON);
  await page.getByTestId(PayWithSheetTestIds.token('0x1', ZERO_ADDRESS)).click(SOON);
  await page.getByRole('button', { name: 'Continue' }).click(SOON);
  await expect.element(page.getByTestId(ConfirmationSelectorsIDs.CONFIRM_BUTTON), SOON).toBeEnabled();
  const shown = readDollars(pay.RECEIVED);
  expect(shown).toBeGreaterThan(all - 2);
  selectOwn();
  await confirm();
  await expect.element(page.getByText('Withdrawal arrived'), SOON).toBeVisible();
  const arrived = (Number((await chain.getBalance({ address: from })) - held) / 1e18) * 2500;
  expect(Math.abs(arrived / shown - 1)).toBeLessThan(0.01);
  expect(await PredictController.getBalance()).toBe(0);
  NavigationHolder.navigation?.navigate(ACTIVITY);
  await expect.poll(titles, SOON).toContain('From Predict');
  // The payment on the destination chain belongs to the withdrawal, and must not be listed separately.
  await reactQueryService.queryClient.refetchQueries({ queryKey: ['activity'] });
  const rowTexts = () => entries.elements().map(({ textContent }) => textContent);
  expect(rowTexts().filter((text) => /^Received.*ETH/.test(text))).toEqual([]);
  await entries.filter({ hasText: 'From Predict' }).last().click();
  await at(ActivityDetailsSelectorsIDs.BLOCK_EXPLORER_BUTTON).click(SOON);
  const { hash } = Engine.context.TransactionController.state.transactions.find(
    ({ type }) => type === 'predictWithdraw',
  )!;
  await expect
    .poll(() => JSON.stringify(NavigationHolder.navigation?.getCurrentRoute()?.params), SOON)
    .toMatch(new RegExp(`etherscan.*${hash}`));
}, 300_000);

it('cashes out a bet on a game that the venue lists under another event', async () => {
  const { PredictController } = await openBettor({ dollars: '100' });
  const { id, outcomes } = await PredictController.getMarket({ marketId: '30201' });
  const [, side] = outcomes.find(({ sportsMarketType }) => sportsMarketType === 'spreads')!.tokens;
  open(PREDICT.MARKET_DETAILS, { marketId: id });
  const terms = /Arsenal vs\. Chelsea: Arsenal \(-1\.5\).*If Chelsea \+1\.5, a gain of/;
  await betTwenty(`predict-sport-outcome-card-buy-${side!.id}`, terms);
  await expect.poll(async () => (await PredictController.getPositions())[0]?.marketId ?? id, SOON).not.toBe(id);
  refreshPredictAccount();

  open(PREDICT.POSITIONS);
  const rows = at(PredictPositionsListSelectorsIDs.LIST).getByTestId(/^predict-position-/);
  await rows.first().click(SOON);
  await expect.element(at(`predict-position-${side!.id}`), SOON).toHaveTextContent('on Arsenal (-1.5), Chelsea');

  // If the account changes just before the press, nothing must be sold: the other account may hold the same shares.
  const button = at('predict-picks-cash-out-button');
  await expect.element(button, SOON).toBeVisible();
  const pressed = button.element() as HTMLElement;
  const selectOwn = selectOther();
  pressed.click();
  await expect.element(button, SOON).not.toBeInTheDocument();
  await expect.poll(() => page.getByTestId(sell.SHEET).elements().length, SOON).toBe(0);
  selectOwn();
  await button.click(SOON);
  await expect.element(at(sell.VALUE), SOON).toHaveTextContent('$');
  await at(sell.CASH_OUT_BUTTON).click();
  await expect.element(page.getByText('Cashed out').last(), SOON).toBeVisible();
}, 180_000);

it('cashes out once when the venue does not answer at first, and says that the sheet can be closed', async () => {
  const { PredictController } = await openBettor({ dollars: '100' });
  await openMarket('20005');
  await betTwenty('predict-bet-buttons-yes');
  const before = await PredictController.getBalance();
  const noPrice = new Error(PREDICT_ERROR_CODES.PREVIEW_NO_ORDER_BOOK);
  let answer = () => {};
  const renew = vi.spyOn(PredictController, 'previewOrder').mockRejectedValueOnce(noPrice);
  renew.mockReturnValueOnce(new Promise((_, reject) => (answer = () => reject(noPrice))));
  await page.getByRole('tab', { name: 'Positions' }).last().click(SOON);
  await at('predict-picks-cash-out-button').click(SOON);
  // The reason stays while the price is requested again.
  await expect.poll(() => renew.mock.calls.length, SOON).toBe(2);
  await expect.element(at(buy.ERROR)).toHaveTextContent('This market takes no bets any more.');
  answer();
  await expect.element(at(sell.VALUE), SOON).toHaveTextContent('$');
  expect(page.getByTestId(buy.ERROR).elements()).toEqual([]);
  const shown = readDollars(sell.VALUE);
  await control.setScenario('polymarket', 'silent', { only: '/relayer-proxy/order' });
  await at(sell.CASH_OUT_BUTTON).click();
  await expect.element(at(PREDICT_ORDER_WAIT_TEST_ID), SOON).toHaveTextContent('You can close it');
  // The next attempt is accepted, but its answer is lost.
  await control.setScenario('polymarket', 'answer-lost', { only: '/relayer-proxy/order' });
  await expect.element(page.getByText('Cashed out').last(), SOON).toBeVisible();
  expect(await PredictController.getPositions()).toEqual([]);
  expect((await PredictController.getBalance()) - before).toBeCloseTo(shown, 1);
}, 180_000);

it('calls no cash-out failed whose answers are lost, sells once at a second press, and says how it ended', async () => {
  const { PredictController } = await openBettor({ dollars: '100' });
  await openMarket('20005');
  await betTwenty('predict-bet-buttons-yes');
  await page.getByRole('tab', { name: 'Positions' }).last().click(SOON);
  const cashOut = async () => {
    await at('predict-picks-cash-out-button').click(SOON);
    await expect.element(at(sell.CASH_OUT_BUTTON), SOON).toBeEnabled();
    await at(sell.CASH_OUT_BUTTON).click();
  };
  await control.forgetRequests('polymarket');
  // The venue sells the shares, and its list of them is late, which allows the second press.
  const list = vi.spyOn(PredictController, 'getPositions');
  list.mockResolvedValue(await PredictController.getPositions());
  await control.setScenario('polymarket', 'answer-lost', { only: '/order' });
  await cashOut();
  const countSent = async () =>
    (await control.readRequests('polymarket')).filter(({ path }) => path?.endsWith('/relayer-proxy/order')).length;
  await expect.poll(countSent, SOON).toBe(5);
  await expect.element(at(PREDICT_ORDER_WAIT_TEST_ID), SOON).toHaveTextContent('You can close it');
  await page.getByRole('button', { name: 'Close' }).last().click();
  await expect.poll(() => page.getByTestId(sell.SHEET).elements().length, SOON).toBe(0);
  await cashOut();
  expect(page.getByText('Nothing was cashed out').elements()).toEqual([]);
  await control.setScenario('polymarket', 'normal');
  await expect.element(page.getByText('Cashed out').last(), SOON).toBeVisible();
  expect(await countSent()).toBe(5);
  list.mockRestore();
  expect(await PredictController.getPositions()).toEqual([]);
}, 180_000);

it('says that nothing was cashed out, renews a refused price, and closes when the shares were sold after all', async () => {
  const { PredictController } = await openBettor({ dollars: '100' });
  const { tokens } = await openMarket('20005');
  await betTwenty('predict-bet-buttons-yes');
  const openSheet = async () => {
    await at('predict-picks-cash-out-button').click(SOON);
    await expect.element(at(sell.CASH_OUT_BUTTON), SOON).toBeEnabled();
  };
  await page.getByRole('tab', { name: 'Positions' }).last().click(SOON);
  await openSheet();
  const place = vi.spyOn(PredictController, 'placeOrder');
  let fail = () => {};
  place.mockReturnValueOnce(
    new Promise((resolve) => {
      fail = () => resolve({ status: 'error', error: PREDICT_ERROR_CODES.PLACE_ORDER_FAILED });
    }),
  );
  await at(sell.CASH_OUT_BUTTON).click();
  await page.getByRole('button', { name: 'Close' }).last().click();
  await expect.poll(() => page.getByTestId(sell.SHEET).elements().length, SOON).toBe(0);
  fail();
  await expect.element(page.getByText('Nothing was cashed out'), SOON).toBeVisible();

  await openSheet();
  const refused = readDollars(sell.VALUE);
  place.mockResolvedValueOnce({ status: 'error', error: PREDICT_ERROR_CODES.SELL_ORDER_NOT_FULLY_FILLED });
  await control.run('polymarket', 'setPrice', { market: tokens[0]!.id, price: 0.1 });
  await at(sell.CASH_OUT_BUTTON).click();
  await expect.element(at(buy.ERROR), SOON).toHaveTextContent('The price has moved.');
  expect(readDollars(sell.VALUE)).toBeLessThan(refused / 2);

  const [{ id: positionId, size, ...token }] = (await PredictController.getPositions()) as [PredictPositionRecord];
  const preview = await PredictController.previewOrder({ ...token, positionId, size, side: Side.SELL });
  expect(await PredictController.placeOrder({ preview })).toMatchObject({ status: 'success' });
  await expect.poll(() => page.getByTestId(sell.SHEET).elements().length, SOON).toBe(0);
}, 180_000);

it('also works with the older feed and its simple sheet, and hides balances in privacy mode', async () => {
  await control.setScenario('flags', 'predict-older-feed');
  try {
    const { PredictController } = await openBettor({ dollars: '60' });
    await expect.element(at(PREDICT_BALANCE_TEST_IDS.CARD), SOON).toHaveTextContent('$60.00');
    await page.getByRole('tab', { name: 'Crypto' }).click();
    await at('predict-market-card-20101-open').click(SOON);
    await betTwenty('predict-bet-buttons-yes');
    expect(await PredictController.getPositions()).toHaveLength(1);

    open(PREDICT.POSITIONS);
    const list = at(PredictPositionsListSelectorsIDs.LIST);
    await expect.element(list, SOON).toHaveTextContent('$20');
    Engine.context.PreferencesController.setPrivacyMode(true);
    for (const shown of [list, at(portfolio.SUMMARY), at(PREDICT_BALANCE_TEST_IDS.CARD)]) {
      await expect.element(shown, SOON).not.toHaveTextContent(/\$\d+\.|[+-]\$/);
    }
  } finally {
    await control.setScenario('flags', 'normal');
  }
});

it('pays for a bet with ether on another chain, and leaves no request behind when the sheet is closed', async () => {
  const { PredictController } = await openBettor();
  const { TransactionController } = Engine.context;
  const countWaiting = () =>
    TransactionController.state.transactions.filter(({ status }) => status === 'unapproved').length;
  await openMarket('20005');
  await at('predict-bet-buttons-yes').click(SOON);
  await expect.poll(countWaiting, SOON).toBe(1);
  await at(buy.CLOSE_BUTTON).click();
  await expect.poll(countWaiting, SOON).toBe(0);

  await at('predict-bet-buttons-yes').click(SOON);
  await at('predict-quick-amount-20').click();
  await at(buy.PAY_WITH_ROW).click();
  await page.getByTestId(PayWithSheetTestIds.token('0x1', ZERO_ADDRESS)).click(SOON);
  await expect.element(at(buy.PLACE_BET_BUTTON), SOON).toBeEnabled();
  await expect.element(at(buy.PLACE_BET_BUTTON), SOON).toHaveTextContent('Yes');
  const [order] = Object.values(PredictController.state.activeBuyOrders);
  await pressAtRenewal(order!.transactionId!, at(buy.PLACE_BET_BUTTON));
  await at(buy.CLOSE_BUTTON).click();
  await expect.element(page.getByText('You bet $20.00'), SOON).toBeVisible();
  expect(await PredictController.getPositions()).toHaveLength(1);
  expect(countWaiting()).toBe(0);
}, 240_000);

it('names a bet that is on its way, takes the next one after it, and asks for no second payment after a restart', async () => {
  const { PredictController } = await openBettor({ dollars: '15' });
  const chooseEther = async () => {
    await at(buy.PAY_WITH_ROW).click();
    await page.getByTestId(PayWithSheetTestIds.token('0x1', ZERO_ADDRESS)).click(SOON);
    await expect.element(at(buy.PLACE_BET_BUTTON), SOON).toBeEnabled();
    await expect.element(at(buy.PLACE_BET_BUTTON), SOON).toHaveTextContent('Yes');
  };
  const payWithEther = async () => {
    await at('predict-bet-buttons-yes').click(SOON);
    await at('predict-quick-amount-20').click();
    await chooseEther();
    await control.setScenario('relay', 'held');
    await at(buy.PLACE_BET_BUTTON).click();
    await expect.element(at(PREDICT_ORDER_WAIT_TEST_ID), SOON).toHaveTextContent('The money is on its way.');
    await at(buy.CLOSE_BUTTON).click();
    await expect.poll(() => page.getByTestId(buy.SHEET).elements().length, SOON).toBe(0);
  };
  const onItsWay = (within = page.getByTestId(buy.SHEET)) => within.getByTestId(PREDICT_ON_ITS_WAY_TEST_ID);
  const button = page.getByTestId(buy.PLACE_BET_BUTTON);
  try {
    await openMarket('20005');
    await payWithEther();
    await openMarket('20003');
    await at('predict-bet-buttons-yes').click(SOON);
    const bet = '“Yes · Will there be a snap election before June?” is on its way';
    await expect.element(onItsWay(), SOON).toHaveTextContent(bet);
    expect(button.elements()).toEqual([]);
    await control.setScenario('relay', 'normal');
    await expect.element(page.getByText('You bet $20.00'), SOON).toBeVisible();
    // The sheet was opened while the first bet was on its way, and takes its own payment now.
    await typeAmount('16');
    await at(buy.DONE_BUTTON).click();
    await chooseEther();
    await button.click();
    await expect.element(page.getByText('You bet $16.00'), SOON).toBeVisible();

    await payWithEther();
    // After a restart, nothing is known of the bet.
    PredictController.resetState();
    await PredictController.refreshEligibility();
    open(PREDICT.MARKET_LIST);
    const home = at(PredictHomeSelectorsIDs.CONTAINER);
    await expect.element(onItsWay(home), SOON).toHaveTextContent('$20.00 is on its way to your Predict balance.');
    await openMarket('20003');
    await at('predict-bet-buttons-yes').click(SOON);
    await at('predict-quick-amount-20').click();
    await expect.element(onItsWay(), SOON).toHaveTextContent('is not placed, because the app was closed');
    expect(button.elements()).toEqual([]);
    await control.setScenario('relay', 'normal');
    await expect.element(page.getByText('Your prediction was not placed'), SOON).toBeVisible();
    await expect.element(button, SOON).toBeEnabled();
    await button.click();
    await expect.element(page.getByText('You bet $20.00'), SOON).toBeVisible();
  } finally {
    await control.setScenario('relay', 'normal');
  }
}, 240_000);

it('reports a failed payment of the smallest bet, and pays with the next press', async () => {
  const { PredictController } = await openBettor();
  // A market with a fee, which may grow until the money arrives: the payment includes a cent for it.
  await openMarket('20101');
  await at('predict-bet-buttons-yes').click(SOON);
  await typeAmount('1');
  await at(buy.DONE_BUTTON).click();
  await at(buy.PAY_WITH_ROW).click();
  await page.getByTestId(PayWithSheetTestIds.token('0x1', ZERO_ADDRESS)).click(SOON);
  const button = at(buy.PLACE_BET_BUTTON);
  await expect.element(button, SOON).toHaveTextContent('Yes');
  await expect.element(button, SOON).toBeEnabled();
  await control.setScenario('relay', 'refunded');
  try {
    await button.click();
    await expect.element(at(buy.BANNER), SOON).toHaveTextContent('ETH could not pay for it, and nothing was bought.');
  } finally {
    await control.setScenario('relay', 'normal');
  }
  expect(await PredictController.getPositions()).toEqual([]);
  await expect.element(button, SOON).toBeEnabled();
  await button.click();
  await expect.element(page.getByText('You bet $1.00'), SOON).toBeVisible();
  expect(await PredictController.getPositions()).toHaveLength(1);
  await expect.poll(() => page.getByTestId(buy.SHEET).elements().length, SOON).toBe(0);
  NavigationHolder.navigation?.navigate(ACTIVITY);
  await expect.element(page.getByTestId(/^transaction-item-/).filter({ hasText: 'Came back' }), SOON).toBeVisible();
}, 180_000);

it('explains why a bet cannot be placed, keeps its amount, and buys nothing', async () => {
  const { from, PredictController } = await openBettor({ dollars: '30' });
  const ethereum = createTestClient({ mode: 'anvil', transport: http(`${worldUrl}/chains/1`) });
  await ethereum.setBalance({ address: from, value: parseEther('0.01') });
  const { tokens } = await openMarket('20104');
  const market = tokens[0]!.id;
  await at('predict-bet-buttons-yes').click(SOON);
  const read = async (digits: string) => {
    await at(buy.AMOUNT).click();
    for (let presses = 0; presses < 4; presses++) await at(keys.key(Keys.Back)).click();
    await typeAmount(digits);
    await at(buy.DONE_BUTTON).click();
    return at(buy.ERROR);
  };
  await expect.element(await read('.5'), SOON).toHaveTextContent('Bet at least $1.');
  await expect.element(at(buy.PLACE_BET_BUTTON)).toBeDisabled();
  await expect.element(await read('45'), SOON).toHaveTextContent('You can bet up to $29.25, fees included.');
  await control.run('polymarket', 'thinBook', { market, shares: 10 });
  await expect.element(await read('20'), SOON).toHaveTextContent('Nobody offers enough for this amount right now.');
  await expect.element(at(buy.PLACE_BET_BUTTON)).toBeDisabled();
  await expect.element(at(buy.AMOUNT)).toHaveTextContent('$20');
  await control.run('polymarket', 'thinBook', { market });
  await expect.element(at(buy.PLACE_BET_BUTTON), SOON).toBeEnabled();
  await at(buy.PAY_WITH_ROW).click();
  await page.getByTestId(PayWithSheetTestIds.token('0x1', ZERO_ADDRESS)).click(SOON);
  // The most that twenty-five dollars in ether can pay for depends on the costs of the exchange.
  await expect.element(await read('30'), SOON).toHaveTextContent('That is more than you have to bet with.');
  await control.run('polymarket', 'resolve', { market, winner: 1 });
  await expect.element(at(buy.ERROR), SOON).toHaveTextContent('This market takes no bets any more.');
  await expect.element(at(buy.PLACE_BET_BUTTON)).toBeDisabled();
  expect(await PredictController.getPositions()).toEqual([]);

  // The order on the sheet must not be taken over by the next account.
  selectOther();
  await expect.poll(() => page.getByTestId(buy.SHEET).elements().length, SOON).toBe(0);
  await expect.poll(() => PredictController.state.activeBuyOrders, SOON).toEqual({});
}, 180_000);

it('buys nothing when the price has moved, says so, and buys at the new price with the next press', async () => {
  await page.viewport(360, 640);
  const { PredictController } = await openBettor({ dollars: '50' });
  const { tokens } = await openMarket('20005');
  const market = tokens[0]!.id;
  await control.run('polymarket', 'setPrice', { market, price: 0.24 });
  await at('predict-bet-buttons-yes').click(SOON);
  await expect.element(at(keys.key('0'))).toBeInViewport({ ratio: 1 });
  await at('predict-quick-amount-20').click();
  const button = at(buy.PLACE_BET_BUTTON);
  await expect.element(button, SOON).toBeEnabled();
  await expect.element(button).toHaveTextContent('25¢');
  // The sheet refreshes its price every few seconds, and must not do so between these two steps.
  const renew = vi.spyOn(PredictController, 'previewOrder');
  await expect.poll(() => renew.mock.settledResults[0]?.type, SOON).toBe('fulfilled');
  await control.run('polymarket', 'setPrice', { market, price: 0.49 });
  await button.click();
  await expect.element(at(buy.BANNER), SOON).toHaveTextContent('Nothing was bought. The price is 50¢ now.');
  await expect.element(at(buy.BANNER)).toBeInViewport({ ratio: 0.9 });
  expect(await PredictController.getPositions()).toEqual([]);
  await expect.element(at(buy.AMOUNT)).toHaveTextContent('$20');
  await expect.element(button, SOON).toBeEnabled();
  await button.click();
  await expect.element(page.getByText('You bet $20.00'), SOON).toBeVisible();
  expect(await PredictController.getPositions()).toMatchObject([{ size: 40 }]);
});

it('does not call the balance empty when it changes while a bet waits', async () => {
  const { PredictController } = await openBettor({ dollars: '50' });
  await openMarket('20005');
  await at('predict-bet-buttons-yes').click(SOON);
  await at('predict-quick-amount-20').click();
  await expect.element(at(buy.AVAILABLE), SOON).toHaveTextContent('$50.00');
  await expect.element(at(buy.PLACE_BET_BUTTON), SOON).toBeEnabled();
  await control.setScenario('polymarket', 'silent', { only: '/relayer-proxy/order' });
  await at(buy.PLACE_BET_BUTTON).click();
  const { address: wallet } = await PredictController.getAccountState();
  await control.run('polymarket', 'credit', { wallet, dollars: '30' });
  refreshPredictAccount();
  await expect.element(at(buy.PAY_WITH_ROW), SOON).toHaveTextContent('$80.00');
  expect(page.getByTestId(buy.AVAILABLE).filter({ hasText: '$0.00' }).elements()).toEqual([]);
  await control.setScenario('polymarket', 'normal');
  await expect.element(page.getByText('You bet $20.00'), SOON).toBeVisible();
});

it('accepts no bet on a period that has ended, even while the venue still takes orders', async () => {
  const { PredictController } = await openBettor({ dollars: '30' });
  const market = await PredictController.getMarket({ marketId: '20005' });
  const [outcome] = market.outcomes;
  const endMs = correctedNow() + 20_000;
  const dates = { startTime: new Date(endMs - 300_000).toISOString(), endDate: new Date(endMs).toISOString() };
  const series = [{ ...market.series[0]!, slug: 'btc-up-or-down-5m' }];
  const [outcomeToken] = outcome!.tokens;
  open(PREDICT.MODALS.BUY_PREVIEW, { market: { ...market, ...dates, series }, outcome, outcomeToken });
  await at('predict-quick-amount-20').click(SOON);
  await expect.element(at(buy.PLACE_BET_BUTTON), SOON).toBeEnabled();
  await expect.element(at(buy.ERROR), SOON).toHaveTextContent('This market takes no bets any more.');
  await expect.element(at(buy.PLACE_BET_BUTTON)).toBeDisabled();
});

it('leaves no request with the next account when a bet of the previous one fails', async () => {
  const { PredictController } = await openBettor();
  const { TransactionController } = Engine.context;
  const { tokens } = await openMarket('20005');
  await control.run('polymarket', 'setPrice', { market: tokens[0]!.id, price: 0.24 });
  await at('predict-bet-buttons-yes').click(SOON);
  await at('predict-quick-amount-20').click();
  await at(buy.PAY_WITH_ROW).click();
  await page.getByTestId(PayWithSheetTestIds.token('0x1', ZERO_ADDRESS)).click(SOON);
  await expect.element(at(buy.PLACE_BET_BUTTON), SOON).toHaveTextContent('Yes');
  await expect.element(at(buy.PLACE_BET_BUTTON), SOON).toBeEnabled();
  await control.setScenario('relay', 'held');
  try {
    await at(buy.PLACE_BET_BUTTON).click();
    await expect.poll(() => Object.values(PredictController.state.activeBuyOrders)[0]?.state, SOON).toBe('depositing');
    selectOther();
    await expect.poll(() => page.getByTestId(buy.SHEET).elements().length, SOON).toBe(0);
    await control.run('polymarket', 'setPrice', { market: tokens[0]!.id, price: 0.8 });
  } finally {
    await control.setScenario('relay', 'normal');
  }
  await expect.element(page.getByText('The price had moved by then.'), SOON).toBeVisible();
  expect(PredictController.state.activeBuyOrders).toEqual({});
  expect(TransactionController.state.transactions.filter(({ status }) => status === 'unapproved')).toEqual([]);
}, 180_000);

it.each([
  { kind: 'a new wallet', isOldUser: false },
  { kind: 'an older wallet', isOldUser: true },
])('withdraws USDC.e to the owner, and lists what has arrived: $kind', async ({ isOldUser }) => {
  const { from, PredictController } = await openBettor({ dollars: '40', isOldUser });
  // The wallet then learns of its new token only after the toast.
  await Engine.context.BackendWebSocketService.disconnect();
  await expect.element(at(portfolio.PRIMARY_VALUE), SOON).toHaveTextContent('$40');
  await at(portfolio.ACTION_WITHDRAW).click(SOON);
  await page.getByRole('button', { name: '25%' }).click(SOON);
  await page.getByRole('button', { name: 'Continue' }).click(SOON);
  await confirm();
  await expect.element(page.getByText('$10 of USDC.e has arrived in your wallet.'), SOON).toBeVisible();
  expect(await PredictController.getBalance()).toBe(30);
  const polygon = createPublicClient({ transport: http(`${worldUrl}/chains/137`) });
  const args = [from] as const;
  const held = polygon.readContract({ address: USDCE, abi: erc20Abi, functionName: 'balanceOf', args });
  expect(await held).toBe(10_000_000n);
  NavigationHolder.navigation?.navigate(ACTIVITY);
  const row = page.getByTestId(/^transaction-item-/).filter({ hasText: 'From Predict' });
  await expect.element(row.last(), SOON).toHaveTextContent(/as USDC.e\s*10 USDC/);
});

it('does not blame the network fee when the venue refuses a withdrawal', async () => {
  const { PredictController } = await openBettor({ dollars: '40' });
  await expect.element(at(portfolio.PRIMARY_VALUE), SOON).toHaveTextContent('$40');
  await at(portfolio.ACTION_WITHDRAW).click(SOON);
  await page.getByRole('button', { name: '25%' }).click(SOON);
  await page.getByRole('button', { name: 'Continue' }).click(SOON);
  await control.setScenario('polymarket', 'wallet-busy');
  await confirm();
  const failure = page.getByTestId(ConfirmationSelectorsIDs.FAILURE);
  await expect.element(failure, SOON).toHaveTextContent('Your money is where it was.');
  await expect.element(failure).not.toHaveTextContent('fee');
  expect(await PredictController.getBalance()).toBe(40);
});

it('does not promise winnings that another phone has claimed since the claim was opened', async () => {
  const { PredictController } = await openBettor({ dollars: '40' });
  const { id: conditionId, tokens } = await openMarket('20202');
  await betTwenty('predict-bet-buttons-yes');
  await control.run('polymarket', 'resolve', { market: tokens[0]!.id, winner: 0 });
  open(PREDICT.POSITIONS);
  await at(portfolio.CLAIM_BUTTON).click(SOON);
  await expect.element(at('predict-claim-amount'), SOON).toHaveTextContent('$');
  const { address: account } = await PredictController.getAccountState();
  const chain = createTestClient({ mode: 'anvil', transport: http(`${worldUrl}/chains/137`) });
  const polygon = chain.extend(publicActions).extend(walletActions);
  await polygon.impersonateAccount({ address: account });
  await polygon.setBalance({ address: account, value: parseEther('1') });
  const hash = await polygon.writeContract({
    account,
    chain: null,
    address: OUTCOME_TOKENS,
    abi: parseAbi(['function redeemPositions(address, bytes32, bytes32, uint256[])']),
    functionName: 'redeemPositions',
    args: [USDCE, zeroHash, conditionId as Hex, [1n, 2n]],
  });
  expect(await polygon.waitForTransactionReceipt({ hash })).toMatchObject({ status: 'success' });
  await confirm();
  const failure = page.getByTestId(ConfirmationSelectorsIDs.FAILURE);
  await expect.element(failure, SOON).toHaveTextContent('already been paid');
  expect(page.getByText('Your winnings are still there').elements()).toEqual([]);
  await page.getByTestId(ConfirmationSelectorsIDs.FAILURE_CLOSE_BUTTON).click();
  await expect.poll(() => page.getByTestId(portfolio.CLAIM_BUTTON).elements().length, SOON).toBe(0);
});

it('lets users in a blocked region look around, and explains why they cannot bet', async () => {
  await control.run('polymarket', 'blockRegion', { isBlocked: true });
  try {
    const { PredictController } = await openBettor({ region: 'refused' });
    await openMarket('20005');
    await at('predict-bet-buttons-yes').click(SOON);
    await expect.element(at(PREDICT_UNAVAILABLE_TEST_IDS.SHEET), SOON).toHaveTextContent('Not available where you are');
    expect(page.getByTestId(buy.SHEET).elements()).toEqual([]);
    expect(PredictController.state.eligibility).toMatchObject({ eligible: false, country: 'US' });
  } finally {
    await control.run('polymarket', 'blockRegion', { isBlocked: false });
  }
});

it('allows no bets until the region is known, but always allows withdrawals', async () => {
  const fail = () => control.setScenario('polymarket', 'failing', { only: '/geoblock' });
  await fail();
  const { PredictController } = await openBettor({ dollars: '40', region: 'unknown' });
  await openMarket('20005');
  await at('predict-bet-buttons-yes').click(SOON);
  const sheet = page.getByTestId(PREDICT_UNAVAILABLE_TEST_IDS.SHEET);
  const askAgain = at(PREDICT_UNAVAILABLE_TEST_IDS.CHECK_AGAIN);
  await expect.element(sheet, SOON).toHaveTextContent('Your region is not known yet');
  await askAgain.click();
  await expect.element(askAgain, SOON).toBeEnabled();
  await expect.element(sheet).toHaveTextContent('Your region is not known yet');
  // The sheet asks again by itself.
  await control.setScenario('polymarket', 'normal');
  await expect.element(sheet, SOON).not.toBeInTheDocument();
  await at('predict-bet-buttons-yes').click(SOON);
  await at(buy.CLOSE_BUTTON).click(SOON);

  await fail();
  await PredictController.refreshEligibility();
  expect(PredictController.state.eligibility).toEqual({ eligible: false, isUnknown: true });
  open(PREDICT.MARKET_LIST);
  await at(portfolio.ACTION_WITHDRAW).click(SOON);
  await page.getByRole('button', { name: 'Max' }).click(SOON);
  await expect.element(page.getByRole('button', { name: 'Continue' }), SOON).toBeEnabled();
});

const payError = (code: string) => ({ name: 'PayError', code, message: 'Relay request failed' });

it.each<{ change: Partial<PredictTransactionStatusChange>; title: string | undefined }>([
  { change: { type: 'claim', status: 'confirmed', amount: 12 }, title: 'Winnings claimed' },
  { change: { type: 'claim', status: 'confirmed', amount: 0 }, title: 'Lost predictions cleared' },
  { change: { type: 'claim', status: 'rejected' }, title: undefined },
  { change: { type: 'depositAndOrder', status: 'confirmed', amount: 20 }, title: undefined },
  { change: { type: 'deposit', status: 'failed' }, title: 'Funds were not added\nYour Predict balance is as it was.' },
  {
    change: { type: 'deposit', status: 'failed', transactionError: payError('failed') },
    title: "Funds were not added\nThe service that carried it couldn't complete it. Look at your balance",
  },
  {
    change: { type: 'deposit', status: 'failed', transactionError: payError('refunded') },
    title: 'What you had paid was sent back to your account.',
  },
  { change: { type: 'order', status: 'confirmed', side: 'SELL', amount: 18.567 }, title: 'Cashed out\n$18.56 was' },
  {
    change: { type: 'order', status: 'failed', isPostDepositOrderFailure: true, amount: 20 },
    title: 'Your prediction was not placed',
  },
  { change: { type: 'order', status: 'failed', side: 'SELL' }, title: 'Nothing was cashed out\nYour prediction still' },
])('shows a toast for $change: $title', ({ change, title }) => {
  const told: unknown[] = [];
  const toasts = {
    showToast: ({ labelOptions }: ToastOptions) => void told.push(labelOptions.map(({ label }) => label).join('')),
    closeToast: () => undefined,
  };
  tellOfPredictChange({ senderAddress: ZERO_ADDRESS, ...change } as PredictTransactionStatusChange, toasts);
  expect(told).toEqual(title === undefined ? [] : [expect.stringContaining(title)]);
});
