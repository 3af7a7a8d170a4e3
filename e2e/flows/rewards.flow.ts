/*
 * Takes members through the rewards programme: linking accounts in one test, joining and winning
 * campaigns in the other. Both reload the page to end the app at an awkward moment, and then check
 * that the work is resumed or that news is not repeated. The simulated back end is slowed down,
 * asked for its records and told to end campaigns, while the phone's stored state shows what the
 * app will remember after a restart.
 */
import { controlWorld, testWallets } from 'local-world';
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { REWARDS_VIEW_SELECTORS as ids } from '~/components/UI/Rewards/testIds';
import { strings } from '~/locales/i18n';
import { loginScreen } from '../drivers/login';
import { menuScreen } from '../drivers/menu';
import { setStage } from '../support/openApp';
import { readPhoneFile } from '../support/phone';

const SOON = { timeout: 60_000 };
const wallet = testWallets.manyAccounts;

/**
 * Needs an unlocked app. It is used again after each restart, because the app does not come back
 * to the rewards by itself.
 */
async function openRewards(page: Page): Promise<void> {
  await menuScreen(page).open();
  await menuScreen(page).choose('REWARDS');
}

it('a member links all accounts, through a restart in the middle, and is known again without a question', async () => {
  const { world, openPhone } = await setStage();
  const control = controlWorld(world.url);
  const page = await openPhone({ wallet });
  page.setDefaultTimeout(SOON.timeout);
  // Asks the back end which accounts are linked, so progress is measured where it counts and not
  // by the app's display.
  const readAccounts = async () =>
    ((await control.run('rewards', 'readMember', {})) as { accounts: string[] }).accounts;

  await openRewards(page);
  await page.getByTestId(ids.REFERRAL_CODE_INPUT).fill('HARBOR7');
  await page.getByTestId(ids.JOIN_BUTTON).click();
  await page.getByTestId(ids.POINTS).getByText('350').waitFor();

  // Each link takes a while, so that the run is still under way when the app ends.
  await control.setScenario('rewards', 'slow', { only: '/wr/subscriptions/mobile-join' });
  await page.getByTestId(ids.SETTINGS_BUTTON).click();
  await page.getByTestId('rewards-link-all').click();
  // More than two links show that the run is well under way; the slow answers keep it from
  // finishing first.
  await expect.poll(async () => (await readAccounts()).length, SOON).toBeGreaterThan(2);
  // The app ends while linking is still slow. If normal speed came back first, the run could
  // finish before the reload and leave nothing to resume.
  await page.reload();
  await control.setScenario('rewards', 'normal');
  await loginScreen(page).unlock(wallet.password);
  await openRewards(page);
  // The points appear without another join, so the member has been recognised.
  await page.getByTestId(ids.POINTS).getByText('350').waitFor();
  await page.getByTestId(ids.SETTINGS_BUTTON).click();
  await page.getByRole('button', { name: strings('rewards.settings.resume') }).click();
  // When this button and the one to stop are both gone, nothing is left to link and no run is
  // going on.
  await page.getByTestId('rewards-link-all').waitFor({ state: 'detached' });
  await page.getByTestId('rewards-stop-linking').waitFor({ state: 'detached' });
  const accounts = await readAccounts();
  // A set drops duplicates, so equal sizes mean that the resumed run linked no account a second
  // time.
  expect(new Set(accounts).size).toBe(accounts.length);
  await page
    .getByTestId('rewards-linked-summary')
    .getByText(strings('rewards.settings.linked', { linked: accounts.length, total: accounts.length }))
    .waitFor();
});

it('a member joins each campaign, wins, and is told of every prize once, also by an app that was ended meanwhile', async () => {
  const { world, openPhone } = await setStage();
  const control = controlWorld(world.url);
  // Set before the phone opens, so that the app's first question about its location gets this
  // answer.
  await control.setScenario('geolocation', 'argentina');
  const page = await openPhone({ wallet: testWallets.funded });
  page.setDefaultTimeout(SOON.timeout);
  await openRewards(page);
  await page.getByTestId(ids.JOIN_BUTTON).click();
  await page.getByTestId('rewards-campaigns-view-all').click();
  const later = page.getByTestId('push-notification-nudge-sheet').getByRole('button', { name: 'Close' });
  // The sheet has to be closed before the campaigns beneath it can be used.
  await later.click();

  const kinds = ['ondo-holding', 'perps-trading', 'predict-the-pitch', 'money-account-sweepstakes'];
  for (const [index, kind] of kinds.entries()) {
    const campaign = `${kind}-running`;
    await page.getByTestId(`campaign-tile-${campaign}`).last().click();
    const [skip, join] = [page.getByTestId(ids.TOUR_SKIP), page.getByTestId(ids.CAMPAIGN_JOIN_BUTTON)];
    // A campaign may open with a tour or go straight to the button for joining. isVisible does not
    // wait, so one of the two has to be there before it is asked.
    await skip.or(join).waitFor();
    if (await skip.isVisible()) await skip.click();
    await join.click();
    // The button goes away once joining has worked, and the campaign must not be ended before
    // that.
    await join.waitFor({ state: 'detached' });
    await page.goBack();
    await control.run('rewards', 'endCampaign', { campaign });
    // Each campaign gets its own prize, from $101 to $104, so the prizes can be told apart later.
    await control.run('rewards', 'nameWinners', { campaign, winners: [{ rank: 1, prizeUsd: 101 + index }] });
  }
  // The campaigns are cached for some minutes.
  await page.clock.setSystemTime(Date.now() + 600_000);

  const prizes = new Set<string>();
  // Two prizes are collected in each run of the app. The restart before the third checks that the
  // first two are not announced again.
  for (const count of [2, 4]) {
    await page.reload();
    await loginScreen(page).unlock(testWallets.funded.password);
    await openRewards(page);
    while (prizes.size < count) {
      await page.getByTestId('campaign-outcome-toast-button').click();
      const prize = page.getByTestId(ids.WINNING_PRIZE).last();
      // The previous prize may still be on the screen, so this waits for one not seen yet. A prize
      // announced twice would run into the timeout.
      await expect.poll(async () => prizes.has(await prize.innerText()), SOON).toBe(false);
      prizes.add(await prize.innerText());
      // Counts the marks in the stored state, which look like "KIND:id:ondo-holding-running":true.
      // A missing file or no match gives undefined, and the poll tries again.
      const readTold = async () =>
        (await readPhoneFile(page, 'persist-root'))?.match(/[A-Z_]+:[^":]+:[a-z-]+-running":true/g);
      // The mark has to be stored before the next reload, or the restarted app would not know that
      // the prize was shown.
      await expect.poll(async () => (await readTold())?.length, SOON).toBe(prizes.size);
    }
  }
  // The amounts have the same number of digits, so sorting them as text also sorts them by value.
  expect([...prizes].sort()).toEqual(['$101', '$102', '$103', '$104']);
});
