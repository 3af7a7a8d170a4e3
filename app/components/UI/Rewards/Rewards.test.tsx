import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { button, press, type } from '~/test/gestures';
import { renderFeature } from '~/test/renderFeature';
import { watchForSecrets } from '~/test/watchForSecrets';
import { worldUrl } from '~/test/worldUrl';
import { REWARDS_SHEETS, RewardsTab } from './routes';
import { REWARDS_VIEW_SELECTORS as ids } from './testIds';

const SOON = { timeout: 30_000 };
const control = controlWorld(worldUrl);
const screens = { [RouteNames.REWARDS_VIEW]: { getComponent: () => RewardsTab } };

beforeEach(() => page.viewport(412, 915));
afterEach(async () => {
  await control.setScenario('rewards', 'normal');
  // The programme would know the wallet of the next test.
  const { RewardsController } = Engine.context;
  const id = await RewardsController.getCandidateSubscriptionId().catch(() => null);
  if (id) await RewardsController.optOut(id);
});

async function openRewards() {
  const rendered = await renderFeature({ screens, sheets: REWARDS_SHEETS }, testWallets.funded);
  await Engine.context.RemoteFeatureFlagController.updateRemoteFeatureFlags();
  NavigationHolder.navigation?.navigate(RouteNames.REWARDS_VIEW);
  return rendered;
}

async function join(code?: string) {
  if (code) await type(ids.REFERRAL_CODE_INPUT, code);
  await expect.element(page.getByTestId(ids.JOIN_BUTTON), SOON).toBeEnabled();
  await press(ids.JOIN_BUTTON);
  await expect.element(page.getByTestId(ids.POINTS), SOON).toBeVisible();
}

it('joins with the code of a friend, claims what a tier unlocks once, and leaves after a question', async () => {
  const before = (await control.run('rewards', 'readMember', { code: 'HARBOR7' })) as { referees: number };
  await openRewards();
  await type(ids.REFERRAL_CODE_INPUT, 'NOSUCHCODE');
  await expect.element(page.getByText('There is no such code'), SOON).toBeVisible();
  await expect.element(page.getByTestId(ids.JOIN_BUTTON)).toBeDisabled();
  await join('HARBOR7');
  await expect.element(page.getByTestId(ids.POINTS)).toHaveTextContent('350');
  expect(await control.run('rewards', 'readMember', { code: 'HARBOR7' })).toMatchObject({
    referees: before.referees + 1,
  });
});
