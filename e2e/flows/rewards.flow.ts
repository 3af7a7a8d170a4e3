import { controlWorld, testWallets } from 'local-world';
import { expect, it } from 'vitest';
import { REWARDS_VIEW_SELECTORS as ids } from '~/components/UI/Rewards/testIds';
import { strings } from '~/locales/i18n';
import { loginScreen } from '../drivers/login';
import { menuScreen } from '../drivers/menu';
import { setStage } from '../support/openApp';

const SOON = { timeout: 60_000 };
const wallet = testWallets.manyAccounts;

it('a member links all accounts, through a restart in the middle, and is known again without a question', async () => {
  const { world, openPhone } = await setStage();
  const control = controlWorld(world.url);
  const page = await openPhone({ wallet });
  page.setDefaultTimeout(SOON.timeout);
  const openRewards = async () => {
    await menuScreen(page).open();
    await menuScreen(page).choose('REWARDS');
  };
  const readAccounts = async () =>
    ((await control.run('rewards', 'readMember', {})) as { accounts: string[] }).accounts;

  await openRewards();
  await page.getByTestId(ids.REFERRAL_CODE_INPUT).fill('HARBOR7');
  await page.getByTestId(ids.JOIN_BUTTON).click();
  await page.getByTestId(ids.POINTS).getByText('350').waitFor();

  // Each link takes a while, so that the run is still under way when the app ends.
  await control.setScenario('rewards', 'slow', { only: '/wr/subscriptions/mobile-join' });
  await page.getByTestId(ids.SETTINGS_BUTTON).click();
  await page.getByTestId('rewards-link-all').click();
  await expect.poll(async () => (await readAccounts()).length, SOON).toBeGreaterThan(2);
  await page.reload();
  await control.setScenario('rewards', 'normal');
  await loginScreen(page).unlock(wallet.password);
  await openRewards();
  await page.getByTestId(ids.POINTS).getByText('350').waitFor();
  await page.getByTestId(ids.SETTINGS_BUTTON).click();
  await page.getByRole('button', { name: strings('rewards.settings.resume') }).click();
  await page.getByTestId('rewards-link-all').waitFor({ state: 'detached' });
  await page.getByTestId('rewards-stop-linking').waitFor({ state: 'detached' });
  const accounts = await readAccounts();
  expect(new Set(accounts).size).toBe(accounts.length);
  await page
    .getByTestId('rewards-linked-summary')
    .getByText(strings('rewards.settings.linked', { linked: accounts.length, total: accounts.length }))
    .waitFor();
});
