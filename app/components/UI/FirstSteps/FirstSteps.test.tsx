import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { generatePrivateKey, privateKeyToAddress } from 'viem/accounts';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { setCompletedOnboarding, setWalletHomeOnboardingStepsEligible } from '~/actions/onboarding';
import { refreshTokens, TokensSection } from '~/components/UI/Tokens';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { WalletView } from '~/screens/Wallet';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { selectShouldShowWalletHomeOnboardingSteps } from '~/selectors/onboarding';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { FirstStepsSection } from './index';
import { WalletHomeOnboardingStepsSelectors as ids } from './testIds';

const SOON = { timeout: 60_000 };
const home = { sections: { tokens: () => TokensSection, firstSteps: () => FirstStepsSection } };
const currentRoute = () => NavigationHolder.navigation?.getCurrentRoute();

it('never asks a wallet that already holds money to add some', async () => {
  const { store } = await renderFeature({ home: WalletView, tables: { home: () => home } }, testWallets.funded);
  store.dispatch(setCompletedOnboarding(true));
  store.dispatch(setWalletHomeOnboardingStepsEligible(true));
  const seen: (string | null)[] = [];
  const observer = new MutationObserver(() => {
    const text = document.querySelector(`[data-testid="${ids.PROGRESS_LABEL}"]`)?.textContent;
    if (text) seen.push(text);
  });
  observer.observe(document.body, { childList: true, subtree: true, characterData: true });
  await expect.element(page.getByTestId(ids.PROGRESS_LABEL), SOON).toHaveTextContent('Step 2 of 3');
  observer.disconnect();
  expect(new Set(seen)).toEqual(new Set(['Step 2 of 3']));
});

it('leads from the first deposit through a trade to notifications, and never appears again', async () => {
  const { store } = await renderFeature({ home: WalletView, tables: { home: () => home } }, testWallets.new);
  const privateKey = generatePrivateKey();
  const { AccountsController, KeyringController } = Engine.context;
  await KeyringController.importAccountWithStrategy('privateKey', [privateKey]);
  AccountsController.setSelectedAccount(AccountsController.getAccountByAddress(privateKeyToAddress(privateKey))!.id);
  store.dispatch(setCompletedOnboarding(true));
  store.dispatch(setWalletHomeOnboardingStepsEligible(true));
  const label = page.getByTestId(ids.PROGRESS_LABEL);
  await expect.element(label, SOON).toHaveTextContent('Step 1 of 3');
  await expect.element(page.getByTestId(ids.RECEIVE_BUTTON), SOON).toBeVisible();

  await controlWorld(worldUrl).run('world', 'fund', { address: privateKeyToAddress(privateKey) });
  // The wallet refreshes its balances by itself, but too rarely for a test.
  const read = () => refreshTokens(selectEvmNetworkConfigurationsByChainId(store.getState()));
  await expect.poll(() => read().then(() => label.element().textContent), SOON).toBe('Step 2 of 3');
  await page.getByTestId(ids.PRIMARY_BUTTON).click();
  await expect.poll(() => currentRoute()?.name).toBe(RouteNames.BRIDGE.ROOT);
  NavigationHolder.navigation?.goBack();
  await expect.element(label, SOON).toHaveTextContent('Step 3 of 3');
  await page.getByTestId(ids.SKIP_BUTTON).click();
  await expect.element(label).not.toBeInTheDocument();
  expect(selectShouldShowWalletHomeOnboardingSteps(store.getState())).toBe(false);
});
