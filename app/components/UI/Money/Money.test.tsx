import { Button } from '@nembra/design-system';
import { ZERO_ADDRESS } from '@nembra/primitives';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { afterEach, expect, it, onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import { AccessRestrictedProvider } from '~/components/UI/Compliance';
import { KUSD_TOKEN_ADDRESS } from '~/constants/kusd';
import { Engine } from '~/core/Engine';
import { refreshMoneyAccountBalance } from '~/core/MoneyAccount';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { clipboard } from '~/platform/clipboard';
import { SendRecipientSelectorsIDs, SendReviewSelectorsIDs } from '~/screens/Send/testIds';
import { selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';
import { createOwnWallet } from '~/test/createOwnWallet';
import { expectRoute } from '~/test/currentRoute';
import { press } from '~/test/gestures';
import { giveKusd } from '~/test/giveKusd';
import { withConfirm } from '~/test/openPayingWallet';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { openMoneyHome, openMoneySheet } from './navigation';
import { MONEY_SCREENS, MoneyTabScreenStack } from './routes';
import {
  MoneyActionButtonRowTestIds,
  MoneyBalanceCardTestIds,
  MoneyBalanceSummaryTestIds,
  MoneyHomeViewTestIds,
  MoneyOnboardingViewTestIds,
  MoneyPotentialEarningsViewTestIds,
  MoneySendToViewTestIds,
  MoneyTransferSheetTestIds,
} from './testIds';
import { useAssetOverviewDeposit } from './tokenPage/useAssetOverviewDeposit';
import { MoneyBalanceCard } from './walletHome/MoneyBalanceCard';
import { MoneySection } from './walletHome/MoneySection';

const { MONEY } = RouteNames;
const LEADING_ZERO = '0x0b2C639c533813f4Aa9D7837CAf62653d097Ff85';
/** The balance is read every 30 seconds, and a failed service is asked several times. */
const LATE = { timeout: 60_000 };
const control = controlWorld(worldUrl);

afterEach(async () => {
  await control.setScenario('money-account', 'normal');
  await control.setChainScenario({ network: '143', scenario: 'normal' });
});

async function openMoney({ home = MoneyBalanceCard } = {}) {
  const app = await renderFeature(
    withConfirm({
      home,
      tabs: { [MONEY.ROOT]: { getComponent: () => MoneyTabScreenStack } },
      screens: MONEY_SCREENS,
      provider: AccessRestrictedProvider,
    }),
    createOwnWallet(),
  );
  await Engine.context.RemoteFeatureFlagController.updateRemoteFeatureFlags();
  await expect.poll(() => selectPrimaryMoneyAccount(app.store.getState())?.address).toBeDefined();
  return { app, address: selectPrimaryMoneyAccount(app.store.getState())!.address };
}

it('does not say that there is nothing to deposit before the balances are known', async () => {
  const said: string[] = [];
  const observer = new MutationObserver(() => {
    if (document.body.textContent?.includes('None of your tokens')) said.push('none');
  });
  observer.observe(document.body, { childList: true, subtree: true, characterData: true });
  onTestFinished(() => observer.disconnect());
  await renderFeature({ screens: MONEY_SCREENS, provider: AccessRestrictedProvider }, testWallets.funded);
  NavigationHolder.navigation?.navigate(MONEY.POTENTIAL_EARNINGS);
  await expect.element(page.getByTestId(MoneyPotentialEarningsViewTestIds.TOKEN_ROW(0))).toBeVisible();
  expect(said).toEqual([]);
});

it('leads a new user through the introduction to a deposit, and shows the exact amount that arrives', async () => {
  const { address } = await openMoney();
  await expect.element(page.getByTestId(MoneyBalanceCardTestIds.BALANCE)).toHaveTextContent('$0.00');
  await press(MoneyBalanceCardTestIds.GET_STARTED_BUTTON);
  await expect.element(page.getByTestId(MoneyOnboardingViewTestIds.OVERLAY_TITLE)).toHaveTextContent('every second');
  await press('money-onboarding-next');
  await expect.element(page.getByTestId(MoneyOnboardingViewTestIds.OVERLAY_TITLE)).toHaveTextContent('spend');
  await press('money-onboarding-next');
  await expect.element(page.getByTestId(MoneyOnboardingViewTestIds.OVERLAY_TITLE)).toHaveTextContent('hold');
  await press('money-onboarding-next');
  await expectRoute(RouteNames.FULL_SCREEN_CONFIRMATIONS.REDESIGNED_CONFIRMATIONS);

  NavigationHolder.navigation?.goBack();

  await giveKusd(address, '12.349');
  await press(MoneyActionButtonRowTestIds.TRANSFER_BUTTON);
  await expect
    .element(page.getByTestId(MoneyTransferSheetTestIds.WITHDRAW_TO_BANK_ROW))
    .toHaveTextContent('Coming soon');
  await page.getByRole('button', { name: 'Close' }).last().click();
  await expect.element(page.getByTestId(MoneyBalanceSummaryTestIds.BALANCE), LATE).toHaveTextContent('$12.34');
});

it('shows what another phone has just deposited as soon as the page is opened', async () => {
  const { address } = await openMoney();
  const readDollars = (testId: string) =>
    Number(page.getByTestId(testId).query()?.textContent?.replace('$', '') || NaN);
  await expect.poll(() => readDollars(MoneyBalanceCardTestIds.BALANCE)).not.toBeNaN();
  const before = readDollars(MoneyBalanceCardTestIds.BALANCE);
  await giveKusd(address, '7.5');
  openMoneyHome();
  // Sooner than the next regular read.
  const soonest = { timeout: 12_000 };
  await expect.poll(() => readDollars(MoneyBalanceSummaryTestIds.BALANCE), soonest).toBeCloseTo(before + 7.5, 1);
});

it('keeps money within reach in a country where the account is not available', async () => {
  const { address } = await openMoney({ home: () => <MoneySection sectionIndex={0} totalSectionsLoaded={1} /> });
  const card = page.getByTestId('money-balance-card-open');
  await expect.element(card).toBeInTheDocument();
  const { RemoteFeatureFlagController } = Engine.context;
  RemoteFeatureFlagController.setFlagOverride('moneyAccountGeoBlockedCountries', { blockedRegions: [''] });
  await expect.element(card).not.toBeInTheDocument();
  await giveKusd(address, '3');
  refreshMoneyAccountBalance();
  await card.click(LATE);
  await expect.element(page.getByTestId(MoneyHomeViewTestIds.CONTAINER)).toBeVisible();
  RemoteFeatureFlagController.removeFlagOverride('moneyAccountGeoBlockedCountries');
});

it('does not call an account "getting ready" that can never be upgraded', async () => {
  await control.setScenario('kravo', 'hostile');
  onTestFinished(async () => void (await control.setScenario('kravo', 'normal')));
  await openMoney();
  openMoneySheet(MONEY.MODALS.TRANSFER_SHEET);
  const option = page.getByTestId(MoneyTransferSheetTestIds.PREDICTIONS_ACCOUNT_OPTION);
  await expect.element(option, LATE).toHaveTextContent('Unavailable');
});

const DEPOSITS = [
  { address: ZERO_ADDRESS, chainId: 'eip155:1', paidWith: { address: ZERO_ADDRESS, chainId: '0x1' } },
  { address: LEADING_ZERO, chainId: '0xa', paidWith: { address: LEADING_ZERO, chainId: '0xa' } },
];
const TokenPages = () => DEPOSITS.map((token) => <DepositButton key={token.chainId} {...token} />);

function DepositButton(token: { address: string; chainId: string }) {
  const deposit = useAssetOverviewDeposit(token, true);
  return (
    <Button onPress={() => void deposit('footer', 'money.token_page.footer', 'Deposit')} testID={token.chainId}>
      Deposit
    </Button>
  );
}

it('pays a deposit with the token whose page is open, including ether and addresses that begin with zeros', async () => {
  await renderFeature({ home: TokenPages, screens: MONEY_SCREENS }, testWallets.new);
  await Engine.context.RemoteFeatureFlagController.updateRemoteFeatureFlags();
  for (const { chainId, paidWith } of DEPOSITS) {
    await press(chainId);
    await expectRoute(MONEY.ONBOARDING);
    expect(NavigationHolder.navigation?.getCurrentRoute()?.params).toMatchObject({
      postOnboardingRedirect: { preferredPaymentToken: paidWith },
    });
    NavigationHolder.navigation?.goBack();
  }
});

it('shows that a balance cannot be read, not that it is zero', async () => {
  await control.setScenario('money-account', 'down');
  await control.setChainScenario({ network: '143', scenario: 'down' });
  await openMoney();
  openMoneyHome();
  await expect.element(page.getByTestId(MoneyHomeViewTestIds.BALANCE_UNAVAILABLE_BANNER), LATE).toBeVisible();
  await expect.element(page.getByTestId(MoneyBalanceSummaryTestIds.BALANCE)).not.toBeInTheDocument();
});

it('warns before money is sent to a contract, which would keep it', async () => {
  await openMoney();
  NavigationHolder.navigation?.navigate(MONEY.SEND_TO);
  await page.getByRole('textbox').fill(KUSD_TOKEN_ADDRESS);
  await press(MoneySendToViewTestIds.CONTINUE_BUTTON);
  await expect.element(page.getByTestId(SendReviewSelectorsIDs.ALERT_MODAL)).toBeVisible();
  await press(SendReviewSelectorsIDs.ACKNOWLEDGE_BUTTON);
  await expectRoute(RouteNames.FULL_SCREEN_CONFIRMATIONS.REDESIGNED_CONFIRMATIONS);
});

it('warns when the recipient has asked for another network', async () => {
  const [friend] = testWallets.manyAccounts.addresses;
  await openMoney();
  NavigationHolder.navigation?.navigate(MONEY.SEND_TO);
  await clipboard.write(`ethereum:${friend}@1`);
  await press(SendRecipientSelectorsIDs.PASTE_BUTTON);
  await press(MoneySendToViewTestIds.CONTINUE_BUTTON);
  await expect.element(page.getByTestId(SendReviewSelectorsIDs.ALERT_MODAL)).toHaveTextContent('names Ethereum');
});
