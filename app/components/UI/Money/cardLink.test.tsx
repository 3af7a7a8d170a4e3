import { controlWorld } from 'local-world/control';
import { type TestWallet, testWallets } from 'local-world/wallets';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { page } from 'vitest/browser';
import { CardOnboardingSelectors } from '~/components/UI/Card/onboarding/testIds';
import { CARD_SCREENS } from '~/components/UI/Card/routes';
import { CardAuthenticationSelectors, CardHomeSelectors, CardWelcomeSelectors } from '~/components/UI/Card/testIds';
import { AccessRestrictedProvider } from '~/components/UI/Compliance';
import { KUSD_TOKEN_ADDRESS } from '~/constants/kusd';
import { MINUTE } from '~/constants/time';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { ConfirmationSelectorsIDs } from '~/screens/Confirmations/testIds';
import { selectHasCardholderAccounts } from '~/selectors/cardController';
import { selectIsMoneyAccountReady } from '~/selectors/moneyAccountController';
import type { RootState } from '~/store/types';
import { expectRoute, getRouteName } from '~/test/currentRoute';
import { press, type } from '~/test/gestures';
import { withConfirm } from '~/test/openPayingWallet';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { selectIsCardLinkedToMoneyAccount, selectMoneyNembraCardMode } from './card/selectMoneyCardState';
import { openMoneyHome } from './navigation';
import { MONEY_SCREENS, MoneyTabScreenStack } from './routes';
import {
  MoneyActionButtonRowTestIds,
  MoneyAddMoneySheetTestIds,
  MoneyLinkCardSheetTestIds,
  MoneyNembraCardTestIds,
} from './testIds';

const { CARD, MONEY } = RouteNames;
const SOON = { timeout: 60_000 };
const control = controlWorld(worldUrl);
const password = 'a long enough password';

afterEach(() => control.setScenario('baanx', 'normal'));

async function openMoneyOf(wallet: TestWallet) {
  const app = await renderFeature(
    withConfirm({
      tabs: { [MONEY.ROOT]: { getComponent: () => MoneyTabScreenStack } },
      screens: { ...MONEY_SCREENS, ...CARD_SCREENS },
      provider: AccessRestrictedProvider,
    }),
    wallet,
  );
  await Engine.context.RemoteFeatureFlagController.updateRemoteFeatureFlags();
  const isTrue = (select: (state: RootState) => boolean) =>
    expect.poll(() => select(app.store.getState()), SOON).toBe(true);
  await isTrue(selectIsMoneyAccountReady);
  return { isTrue };
}

async function signIn(email: string) {
  await type(CardAuthenticationSelectors.EMAIL_FIELD, email);
  await type(CardAuthenticationSelectors.PASSWORD_FIELD, password);
  await press(CardAuthenticationSelectors.VERIFY_ACCOUNT_BUTTON);
}

it('continues after the sign-in with a link that names its limit, and approves no more than that', async () => {
  const email = `linker-${Date.now()}@example.com`;
  const { funded: wallet } = testWallets;
  const funded = { address: wallet.addresses[0], amount: '100', limit: '10' };
  await control.run('baanx', 'addCardholder', { email, password, region: 'international', funded });
  const { isTrue } = await openMoneyOf(wallet);
  await isTrue(selectHasCardholderAccounts);

  openMoneyHome();
  await press(MoneyActionButtonRowTestIds.CARD_BUTTON);
  await signIn(email);
  await expect.element(page.getByTestId(MoneyLinkCardSheetTestIds.DESCRIPTION), SOON).toHaveTextContent('$1,000.00');
  await control.setScenario('baanx', 'slow');
  await press(MoneyLinkCardSheetTestIds.CTA_BUTTON);
  const progress = page.getByText('Linking your card…');
  await expect.element(progress, SOON).toBeVisible();
  await control.setScenario('baanx', 'normal');
  const confirm = page.getByTestId(ConfirmationSelectorsIDs.CONFIRM_BUTTON);
  await expect.element(confirm, SOON).toBeEnabled();
  await expect.element(progress).not.toBeInTheDocument();
  await control.setScenario('baanx', 'failing', { only: '/post-approval' });
  await confirm.click();
  // This page has nothing to confirm again.
  await expect.element(page.getByText(/hasn't confirmed it yet\. Open your card to tell it/), SOON).toBeVisible();
  await expectRoute(MONEY.HOME);
  await control.setScenario('baanx', 'normal');
  NavigationHolder.navigation?.navigate(CARD.ROOT);
  await isTrue(selectIsCardLinkedToMoneyAccount);
  const asset = Engine.context.CardController.state.cardHomeData?.fundingAssets.find(
    ({ chainId }) => chainId === 'eip155:143',
  );
  expect(Number(asset?.spendingCap) * 1.034117).toBeLessThanOrEqual(1000);

  const firstAsset = () => Engine.context.CardController.state.cardHomeData?.fundingAssets[0];
  await expect.poll(() => firstAsset()?.chainId, SOON).toBe('eip155:143');

  // Users know kUSD, but not the token of the money account's shares.
  const pictureOf = (testID: string) => page.getByTestId(testID).element().querySelector('img')?.src;
  await press(CardHomeSelectors.FUNDING_SOURCE);
  await expect.poll(() => pictureOf('card-asset-vkUSD-eip155:143')).toContain(KUSD_TOKEN_ADDRESS.toLowerCase());
  NavigationHolder.navigation?.goBack();

  // When only the money account is left to pay with, this is where more money has to go.
  await control.run('baanx', 'purchase', { email, amount: '10', merchant: 'Shop', category: 'MISC' });
  await Engine.context.CardController.fetchCardHomeData({ force: true });
  await press(CardHomeSelectors.ADD_FUNDS_BUTTON);
  await expect.element(page.getByTestId(MoneyAddMoneySheetTestIds.CONTAINER), SOON).toBeVisible();

  // Another phone may have unlinked the card while its issuer was silent.
  await control.setScenario('baanx', 'down');
  vi.setSystemTime(Date.now() + 5 * MINUTE);
  onTestFinished(() => void vi.useRealTimers());
  openMoneyHome();
  await expect.element(page.getByTestId(MoneyNembraCardTestIds.MANAGE_BALANCE), SOON).toHaveTextContent('Unknown');

  // The card still pays from the account after its session has ended.
  await Engine.context.CardController.logout();
  await isTrue((state) => selectMoneyNembraCardMode(state) === 'link');
  await expect.element(page.getByTestId(MoneyNembraCardTestIds.MANAGE_BALANCE), SOON).toHaveTextContent('Unknown');
  await expect.element(page.getByTestId(MoneyNembraCardTestIds.LINK_BUTTON)).not.toBeInTheDocument();
}, 150_000);

it('returns to the money account after a sign-in to a card that the wallet did not know', async () => {
  const email = `returning-${Date.now()}@example.com`;
  await control.run('baanx', 'addCardholder', { email, password, region: 'international' });
  await openMoneyOf(testWallets.new);
  openMoneyHome();
  await press(MoneyActionButtonRowTestIds.CARD_BUTTON);
  await press(CardWelcomeSelectors.VERIFY_ACCOUNT_BUTTON);
  await press(CardOnboardingSelectors.SIGN_UP_HAS_ACCOUNT);
  await signIn(email);
  await expect.poll(getRouteName, SOON).toBe(MONEY.HOME);
});
