import { VornApiError } from '@nembra/vorn-protocol';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { expect, it, onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import { VornPage, type VornPageContext } from '~/components/UI/VornProgramme';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { getVornInviterPolicy, getVornPublicConfig, registerVornWallet, signVornMessage } from '~/util/vorn';
import { describeWorkflowError } from './describeWorkflowError';
import { EcosystemSelectorsIDs as IDs } from './testIds';
import { useVornWorkflows } from './useVornWorkflows';
import { VornCommerceView } from './VornCommerceView';

const Commerce = (context: VornPageContext) => (
  <VornCommerceView {...context} workflows={useVornWorkflows(context)} balances={undefined} />
);
const CommercePage = () => <VornPage>{(context) => <Commerce {...context} />}</VornPage>;

it('says which parts of the programme are paused, where their buttons do nothing', async () => {
  const { run, setScenario } = controlWorld(worldUrl);
  const [wallet] = testWallets.new.addresses;
  onTestFinished(async () => {
    await setScenario('vorn', 'normal');
  });
  // The chain starts at the first request.
  await getVornPublicConfig({ timeoutMs: 60_000 });
  await run('vorn', 'creditPoints', { wallet, points: '100' });
  await setScenario('vorn', 'paused');
  await renderFeature({ screens: { [RouteNames.ECOSYSTEM]: { getComponent: () => CommercePage } } }, testWallets.new);
  await registerVornWallet({ wallet, policy: await getVornInviterPolicy(), signMessage: signVornMessage });

  NavigationHolder.navigation?.navigate(RouteNames.ECOSYSTEM);
  const notices = page.getByText('VORN has paused this for now.');
  await expect.poll(() => notices.elements()).toHaveLength(1);
  await page.getByTestId(IDs.POINTS).click();
  await expect.poll(() => notices.elements()).toHaveLength(2);
  await page.getByTestId(IDs.REDEEM).click();
  await expect.poll(() => notices.elements()).toHaveLength(3);
});

it('does not blame the connection while no token is accepted as payment', () => {
  const error = new VornApiError('VORN order payment mode is unavailable');
  expect(describeWorkflowError(error, 'quote-order')).toContain('VORN has paused this');
});
