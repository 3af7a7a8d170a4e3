import { type Hex, ZERO_ADDRESS } from '@nembra/primitives';
import { controlWorld } from 'local-world/control';
import { createPublicClient, http } from 'viem';
import { afterEach, expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { AmountEntrySelectorsIDs as keys } from '~/components/UI/AmountEntry/testIds';
import { PAY_SCREENS } from '~/components/UI/TransactionPay/routes';
import { PayWithSheetTestIds, TransactionPayComponentIDs as pay } from '~/components/UI/TransactionPay/testIds';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { ConfirmationSelectorsIDs } from '~/screens/Confirmations/testIds';
import { selectPredictEnabledFlag } from '~/selectors/featureFlagController/predict';
import { CONFIRM_TABLES } from '~/tables/confirm';
import { PAY_TABLES } from '~/tables/pay';
import { openPayingWallet } from '~/test/openPayingWallet';
import { worldUrl } from '~/test/worldUrl';
import { PredictToastBridge } from './index';
import { PredictBuyPreviewSelectorsIDs as buy, PredictSellPreviewSelectorsIDs as sell } from './order/testIds';
import { PREDICT_PORTFOLIO_TEST_IDS as portfolio } from './portfolio/testIds';
import { refreshPredictAccount } from './queries/refreshPredictAccount';
import { PREDICT_SCREENS } from './routes';

const { PREDICT } = RouteNames;
const SOON = { timeout: 45_000 };
const control = controlWorld(worldUrl);
const at = (testId: string | RegExp) => page.getByTestId(testId).last();
const open = (screen: string, params?: object) =>
  NavigationHolder.navigation?.navigate(PREDICT.ROOT, { screen, params });

afterEach(() => control.setScenario('polymarket', 'normal'));

/** Somebody who has only ether on Ethereum, at the prediction markets. */
async function openBettor({ dollars }: { dollars?: string } = {}) {
  const { app, from } = await openPayingWallet({
    screens: PREDICT_SCREENS,
    rootScreens: PAY_SCREENS,
    hosts: <PredictToastBridge />,
    tables: { confirm: () => CONFIRM_TABLES, pay: () => PAY_TABLES },
  });
  const { AccountsController, AccountTreeController, AssetsController, PredictController } = Engine.context;
  const account = AccountsController.getAccountByAddress(from)!;
  await AssetsController.getAssets([account], { chainIds: ['eip155:1'], forceUpdate: true });
  const { wallets } = AccountTreeController.state.accountTree;
  const groups = Object.values(wallets).flatMap((wallet) => Object.values(wallet.groups));
  AccountTreeController.setSelectedAccountGroup(groups.find(({ accounts }) => accounts.includes(account.id))!.id);
  await expect.poll(() => selectPredictEnabledFlag(app.store.getState()), SOON).toBe(true);
  open(PREDICT.MARKET_LIST);
  await expect.poll(() => PredictController.state.eligibility.eligible, SOON).toBe(true);
  if (dollars) {
    const { address: wallet } = await PredictController.getAccountState();
    await control.run('polymarket', 'credit', { wallet, dollars });
    refreshPredictAccount();
  }
  return { from: from as Hex, PredictController };
}

async function openMarket(marketId: string) {
  const { outcomes } = await Engine.context.PredictController.getMarket({ marketId });
  open(PREDICT.MARKET_DETAILS, { marketId });
  return outcomes[0]!;
}

it('buys what the sheet says, once, and cashes it out', async () => {
  const { PredictController } = await openBettor({ dollars: '100' });
  const { tokens } = await openMarket('20005');
  await control.run('polymarket', 'setPrice', { market: tokens[0]!.id, price: 0.24 });
  await at('predict-bet-buttons-yes').click(SOON);
  await at('predict-quick-amount-20').click();
  await expect.element(at(buy.TOTAL), SOON).toHaveTextContent('$20.');
  const cost = Number(at(buy.TOTAL).element().textContent!.slice(1));
  const button = at(buy.PLACE_BET_BUTTON);
  await expect.element(button, SOON).toBeEnabled();
  await expect.element(button).toHaveTextContent(`${tokens[0]!.title} · 25¢`);
  await button.dblClick();
  await expect.element(page.getByText('You bet $20.00'), SOON).toBeVisible();
  const [position, ...others] = await PredictController.getPositions();
  expect(others).toEqual([]);
  expect(position).toMatchObject({ outcomeTokenId: tokens[0]!.id, size: 80 });
  expect(100 - (await PredictController.getBalance())).toBeLessThanOrEqual(cost);

  await page.getByRole('tab', { name: 'Positions' }).last().click(SOON);
  await at('predict-picks-cash-out-button').click(SOON);
  await expect.element(at(sell.VALUE), SOON).toHaveTextContent('$');
  await at(sell.CASH_OUT_BUTTON).click();
  await expect.element(page.getByText('Cashed out').last(), SOON).toBeVisible();
  await expect.poll(async () => (await PredictController.getPositions()).length, SOON).toBe(0);
}, 180_000);

const confirm = async () => {
  const button = page.getByTestId(ConfirmationSelectorsIDs.CONFIRM_BUTTON);
  await expect.element(button, SOON).toBeEnabled();
  await button.click();
};
const typeAmount = async (digits: string) => {
  for (const digit of digits) await at(keys.key(digit)).click(SOON);
};

it('adds money, wins, claims, and takes all of it out as a coin of another chain', async () => {
  const { from, PredictController } = await openBettor();
  await at(portfolio.ACTION_ADD_FUNDS).click(SOON);
  await typeAmount('100');
  await page.getByRole('button', { name: 'Continue' }).click(SOON);
  await confirm();
  await expect.element(page.getByText('Funds added'), SOON).toBeVisible();
  expect(await PredictController.getBalance()).toBeGreaterThanOrEqual(100);
  await expect.element(at(portfolio.PRIMARY_VALUE), SOON).toHaveTextContent('100.');

  const { id, tokens } = await openMarket('20701');
  await at('predict-bet-buttons-yes').click(SOON);
  await at('predict-quick-amount-20').click();
  await expect.element(at(buy.PLACE_BET_BUTTON), SOON).toBeEnabled();
  await at(buy.PLACE_BET_BUTTON).click();
  await expect.element(page.getByText('You bet $20.00'), SOON).toBeVisible();
  expect(await PredictController.getPositions()).toMatchObject([{ outcomeTokenId: tokens[0]!.id }]);
  await control.run('polymarket', 'resolve', { market: id, winner: 0 });
  await expect.poll(async () => (await PredictController.getPositions({ claimable: true })).length, SOON).toBe(1);
  refreshPredictAccount();
  open(PREDICT.POSITIONS);
  await at(portfolio.CLAIM_BUTTON).click(SOON);
  await expect.element(at('predict-claim-amount'), SOON).toHaveTextContent('$');
  await confirm();
  await expect.element(page.getByText('Winnings claimed'), SOON).toBeVisible();

  const chain = createPublicClient({ transport: http(`${worldUrl}/chains/1`) });
  const held = await chain.getBalance({ address: from });
  const all = await PredictController.getBalance();
  expect(all).toBeGreaterThan(100);
  open(PREDICT.MARKET_LIST);
  await at(portfolio.ACTION_WITHDRAW).click(SOON);
  await page.getByRole('button', { name: 'Max' }).click(SOON);
  await at(pay.PAY_WITH_ROW).click();
  await page.getByTestId(PayWithSheetTestIds.OTHER_TOKENS).click(SOON);
  await page.getByTestId(PayWithSheetTestIds.token('0x1', ZERO_ADDRESS)).click(SOON);
  await page.getByRole('button', { name: 'Continue' }).click(SOON);
  await confirm();
  await expect.element(page.getByText('Withdrawal arrived'), SOON).toBeVisible();
  expect(Number((await chain.getBalance({ address: from })) - held) / 1e18).toBeGreaterThan((all - 2) / 2500);
  expect(await PredictController.getBalance()).toBe(0);
}, 240_000);

it('pays for a bet with ether of another chain, and leaves no request where the sheet is left', async () => {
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
  await at(buy.PLACE_BET_BUTTON).click();
  await at(buy.CLOSE_BUTTON).click();
  await expect.element(page.getByText('You bet $20.00'), SOON).toBeVisible();
  expect(await PredictController.getPositions()).toHaveLength(1);
  expect(countWaiting()).toBe(0);
}, 240_000);
