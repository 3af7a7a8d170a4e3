import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { expect, it, onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import { VornStakingSelectorsIDs as IDs } from '~/components/UI/VornStaking';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { secureStorage } from '~/platform/secure-storage';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { getVornInviterPolicy, getVornPublicConfig, registerVornWallet, signVornMessage } from '~/util/vorn';
import { EcosystemPage } from './EcosystemPage';

it('lets a user withdraw a stake after the sign-in has ended', async () => {
  // The chain starts at the first request.
  await getVornPublicConfig({ timeoutMs: 60_000 });
  const { run, setScenario } = controlWorld(worldUrl);
  await run('vorn', 'beginHistory', {});
  // Without announcements, which would open above the page.
  await setScenario('vorn', 'empty');
  onTestFinished(async () => {
    await setScenario('vorn', 'normal');
  });
  await renderFeature(
    { screens: { [RouteNames.ECOSYSTEM]: { getComponent: () => EcosystemPage } } },
    testWallets.funded,
  );
  const [wallet] = testWallets.funded.addresses;
  await registerVornWallet({ wallet, policy: await getVornInviterPolicy(), signMessage: signVornMessage });
  const sessions = JSON.parse((await secureStorage.read('vorn-sessions')) ?? '{}');
  for (const stored of Object.values<{ session?: unknown }>(sessions)) delete stored.session;
  await secureStorage.write('vorn-sessions', JSON.stringify(sessions));

  NavigationHolder.navigation?.navigate(RouteNames.ECOSYSTEM);
  await expect.element(page.getByText('Your VORN sign-in has ended.')).toBeVisible();
  await page.getByTestId(IDs.SECTION).click();
  await expect.element(page.getByTestId(IDs.STAKED)).toHaveTextContent(/[1-9]/);
  await expect.element(page.getByTestId(IDs.WITHDRAW_BUTTON)).toBeEnabled();
});
