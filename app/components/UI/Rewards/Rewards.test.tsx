import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { afterEach, expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { type RouteName, RouteNames } from '~/navigation/routes';
import { selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';
import { button, press, type } from '~/test/gestures';
import { giveKusd } from '~/test/giveKusd';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { REWARDS_SHEETS, RewardsTab } from './routes';
import { REWARDS_VIEW_SELECTORS as ids } from './testIds';

type Member = { referees: number; claims: Record<string, object> };

const control = controlWorld(worldUrl);
const screens = { [RouteNames.REWARDS_VIEW]: { getComponent: () => RewardsTab } };
const readMember = (of: { code?: string } = {}) => control.run('rewards', 'readMember', of) as Promise<Member>;
const open = (name: RouteName) => NavigationHolder.navigation?.navigate(name as never);
const goBack = () => NavigationHolder.navigation?.goBack();
const shown = (text: string | RegExp) => expect.element(page.getByText(text).last()).toBeVisible();

afterEach(async () => {
  await control.setScenario('rewards', 'normal');
  // Otherwise the programme would know the next test's wallet.
  const { RewardsController } = Engine.context;
  for (const id of Object.keys(RewardsController.state.subscriptions)) await RewardsController.optOut(id);
});

async function join(code: string) {
  await renderFeature({ screens, sheets: REWARDS_SHEETS }, testWallets.funded);
  await Engine.context.RemoteFeatureFlagController.updateRemoteFeatureFlags();
  open(RouteNames.REWARDS_VIEW);
  await type(ids.REFERRAL_CODE_INPUT, 'NOSUCHCODE');
  await shown('There is no such code');
  await expect.element(page.getByTestId(ids.JOIN_BUTTON)).toBeDisabled();
  await type(ids.REFERRAL_CODE_INPUT, code);
  await expect.element(page.getByTestId(ids.JOIN_BUTTON)).toBeEnabled();
  await press(ids.JOIN_BUTTON);
  await expect.element(page.getByTestId(ids.POINTS)).toHaveTextContent('350');
}

it("joins with a friend's code, claims a tier's reward once, and leaves after a confirmation", async () => {
  const { referees } = await readMember({ code: 'HARBOR7' });
  await join('HARBOR7');
  expect(await readMember({ code: 'HARBOR7' })).toMatchObject({ referees: referees + 1 });

  await control.run('rewards', 'addPoints', { points: 2_000 });
  open(RouteNames.REWARDS_REFERRAL_VIEW);
  await type('rewards-bonus-code', 'TIDE2026');
  await press('rewards-bonus-code-apply');
  await shown('Your bonus has arrived');
  goBack();
  await expect.element(page.getByTestId(ids.POINTS)).toHaveTextContent('2,850');

  await page.getByTestId('rewards-claim-s2-handle').click();
  await expect.element(page.getByTestId(ids.CLAIM_BUTTON)).toBeDisabled();
  await type(ids.CLAIM_INPUT, ' Ada ');
  await control.setScenario('rewards', 'down');
  await press(ids.CLAIM_BUTTON);
  await expect.element(page.getByTestId(ids.CLAIM_MODAL_ERROR_MESSAGE)).toBeVisible();
  await expect.element(page.getByTestId(ids.CLAIM_INPUT)).toHaveValue(' Ada ');
  await control.setScenario('rewards', 'normal');
  // The claim takes effect, but its answer is lost.
  await control.setScenario('rewards', 'answer-lost', { only: '/claim' });
  await press(ids.CLAIM_BUTTON);
  await shown('Reward claimed');
  await expect.element(page.getByTestId('rewards-claim-s2-handle')).not.toBeInTheDocument();
  expect(Object.values((await readMember()).claims)).toEqual([{ input: 'Ada' }]);
  // The programme accepts the claim, and then lists no rewards.
  await control.setScenario('rewards', 'down', { only: '/unlocked-rewards' });
  await page.getByTestId('rewards-claim-s2-boost').click();
  await press(ids.CLAIM_BUTTON);
  await shown('Reward claimed');
  await expect.element(page.getByTestId('rewards-claim-s2-boost')).not.toBeInTheDocument();
  await control.setScenario('rewards', 'normal');

  await press(ids.SETTINGS_BUTTON);
  await page.getByTestId('rewards-opt-out').click();
  await press(ids.SHEET_CANCEL);
  expect(Engine.context.RewardsController.state.activeAccount?.subscriptionId).toBeTruthy();
  await page.getByTestId('rewards-opt-out').click();
  await press(ids.SHEET_CONFIRM);
  await expect.element(page.getByTestId(ids.JOIN_BUTTON)).toBeVisible();
  expect(Engine.context.RewardsController.state.subscriptions).toEqual({});
});

it('keeps the known data while the programme does not answer, and asks again', async () => {
  await join('HARBOR7');
  await control.setScenario('rewards', 'down');
  Engine.context.RewardsController.invalidateSubscriptionCache({
    subscriptionId: Engine.context.RewardsController.state.activeAccount!.subscriptionId!,
  });
  open(RouteNames.REWARDS_SETTINGS_VIEW);
  await expect.element(page.getByTestId('rewards-settings-header')).toBeVisible();
  goBack();
  await expect.element(page.getByTestId('rewards-season-error')).toBeVisible();
  await expect.element(page.getByTestId(ids.POINTS)).toHaveTextContent('350');
  await control.setScenario('rewards', 'normal');
  await button('Try again').first().click();
  await expect.element(page.getByTestId('rewards-season-error')).not.toBeInTheDocument();
});

it('links an account group that does not take part yet, and shows a VIP more than others', async () => {
  await join('GOLDFIN');
  const { KeyringController, MultichainAccountService } = Engine.context;
  const entropySource = KeyringController.state.keyrings[0]!.metadata.id;
  await MultichainAccountService.createNextMultichainAccountGroup({ entropySource });
  await press(ids.SETTINGS_BUTTON);
  await expect.element(page.getByTestId('rewards-linked-summary')).toHaveTextContent(/^1 of /);
  await press('rewards-group-Account 2');
  await page.getByTestId('rewards-link-group').click();
  // The number depends on what other phones of this phrase have synced.
  await expect.element(page.getByTestId('rewards-linked-summary')).toHaveTextContent(/^[2-9] of /);
  await expect.element(page.getByTestId('rewards-opt-in-group')).not.toBeInTheDocument();

  await control.run('rewards', 'makeVip', {});
  goBack();
  await expect.element(page.getByTestId(ids.TITLE)).toBeVisible();
  // Only quick presses count, and a busy browser is slow with each of them.
  for (let count = 0; count < 5; count += 1) (page.getByTestId(ids.TITLE).element() as HTMLElement).click();
  await expect.element(page.getByTestId('rewards-vip-badge')).toHaveTextContent('VIP 1');
  await press('rewards-vip-row');
  await giveKusd(selectPrimaryMoneyAccount(ReduxService.store.getState())!.address, '1500');
  await press('rewards-vip-splash-accept');
  await expect.element(page.getByTestId('rewards-vip-multiplier')).toHaveTextContent('×1.1');
});
