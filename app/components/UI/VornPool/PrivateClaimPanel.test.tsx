import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { expect, it, onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import { VornPage } from '~/components/UI/VornProgramme';
import { VORN_YIELD_SCREENS } from '~/components/UI/VornYield/routes';
import { getVornPrivateClaims } from '~/core/VornEarning';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { renderFeature } from '~/test/renderFeature';
import { answerInTurn } from '~/test/startVornPhone';
import { worldUrl } from '~/test/worldUrl';
import { getVornInviterPolicy, getVornPublicConfig, registerVornWallet, signVornMessage } from '~/util/vorn';
import { PrivateClaimPanel } from './PrivateClaimPanel';
import { VornPoolSelectorsIDs as IDs } from './testIds';

const Points = () => <VornPage>{(context) => <PrivateClaimPanel {...context} />}</VornPage>;

it('lists claimed points with the earned ones', async () => {
  const { run, setScenario } = controlWorld(worldUrl);
  const [wallet] = testWallets.funded.addresses;
  // The chain starts at the first request.
  await getVornPublicConfig({ timeoutMs: 60_000 });
  await setScenario('vorn', 'private-points');
  onTestFinished(async () => {
    await setScenario('vorn', 'normal');
  });
  await run('vorn', 'recordPurchase', { wallet, usdt: '100000' });
  await run('vorn', 'settleDay', {});
  const screens = { ...VORN_YIELD_SCREENS, [RouteNames.ECOSYSTEM]: { getComponent: () => Points } };
  await renderFeature({ screens }, testWallets.funded);
  await registerVornWallet({ wallet, policy: await getVornInviterPolicy(), signMessage: signVornMessage });
  const claims = getVornPrivateClaims(await getVornPublicConfig(), wallet);
  onTestFinished(answerInTurn(['yes']));
  await claims.quote(String(10n ** 18n));
  await claims.confirm();
  await expect.poll(() => claims.load().then(() => claims.state.claim?.status), { timeout: 30_000 }).toBe('COMPLETED');

  NavigationHolder.navigation?.navigate(RouteNames.ECOSYSTEM);
  await page.getByTestId(IDs.CLAIM_SECTION).click();
  await page.getByTestId(IDs.CLAIM_RECORDS).click();
  await expect.element(page.getByText('Claimed as VORN')).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'On-chain reward' }).first()).toBeVisible();
});
