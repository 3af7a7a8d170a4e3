/*
 * Drives the campaign pages in a browser against local back ends: the tour, joining, the
 * leaderboard, the way in from perps, the draw and the winner's notice. Most tests start with
 * openAsMember, which opts the funded wallet in to the programme and then opens the wanted page.
 * The tests share the back ends, so the clean-up after each one matters, and so does their order
 * once a campaign has been ended.
 */
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { PUSH_NOTIFICATION_SHEETS } from '~/components/UI/PushNotifications/routes';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { type RouteName, RouteNames } from '~/navigation/routes';
import { expectRoute } from '~/test/currentRoute';
import { button, press } from '~/test/gestures';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { REWARDS_SHEETS, RewardsTab } from '../routes';
import { REWARDS_VIEW_SELECTORS as ids } from '../testIds';
import { PerpsTradingCompetitionBanner } from './PerpsTradingCompetitionBanner';

const control = controlWorld(worldUrl);
const screens = { [RouteNames.REWARDS_VIEW]: { getComponent: () => RewardsTab } };

afterEach(async () => {
  // Back to normal first, so that a test which stopped in the middle of a simulated outage does
  // not disturb the opt-out below.
  await control.setScenario('rewards', 'normal');
  const { RewardsController } = Engine.context;
  const id = await RewardsController.getCandidateSubscriptionId().catch(() => null);
  // Opting out lets the next test begin with the same wallet as a newcomer. Nothing is done when
  // the lookup fails or finds no subscription.
  if (id) await RewardsController.optOut(id);
});

/**
 * Renders the app, joins the programme, runs prepare and only then navigates, so whatever prepare
 * sets up is in place before the page mounts.
 */
async function openAsMember(route: RouteName, params?: object, prepare?: (subscriptionId: string) => Promise<void>) {
  const rendered = await renderFeature(
    { screens, sheets: { ...REWARDS_SHEETS, ...PUSH_NOTIFICATION_SHEETS } },
    testWallets.funded,
  );
  const { AccountsController, RemoteFeatureFlagController, RewardsController } = Engine.context;
  // The flags are fetched before the opt-in and before any rewards page opens.
  await RemoteFeatureFlagController.updateRemoteFeatureFlags();
  const subscriptionId = await RewardsController.optIn([AccountsController.getSelectedAccount()]);
  await prepare?.(subscriptionId!);
  // With initial set to false the rewards home stays below the target in the stack, as it would
  // after a real visit.
  const target = { screen: RouteNames.REWARDS_HOME, params: { screen: route, params, initial: false } };
  NavigationHolder.navigation?.navigate(RouteNames.REWARDS_VIEW, target);
  return rendered;
}

it("explains a campaign, lets a member join, and shows the member's rank", async () => {
  await openAsMember(RouteNames.REWARDS_CAMPAIGNS_VIEW);
  // The sheet appears once for each run of the app.
  await expect.element(page.getByTestId('push-notification-nudge-sheet')).toHaveTextContent('Notifications are off');
  // The sheet covers the campaigns page and has to go before the tile can be pressed.
  await button('Close').click();
  await page.getByTestId(ids.CAMPAIGNS_ACTIVE_SECTION).getByTestId('campaign-tile-perps-trading-running').click();
  // The member has joined the programme but not this campaign, so the tile opens the tour. The
  // second press finishes it and brings up the details page with the join button.
  await press(ids.TOUR_NEXT);
  await press(ids.TOUR_NEXT);
  await expect.element(page.getByTestId(ids.CAMPAIGN_JOIN_BUTTON)).toBeEnabled();
  // Only the opt-in fails, so the rest of the page keeps working. The error must leave the button
  // usable, as the same press succeeds once the back end is normal again.
  await control.setScenario('rewards', 'down', { only: 'opt-in' });
  await press(ids.CAMPAIGN_JOIN_BUTTON);
  await expect.element(page.getByTestId(ids.CAMPAIGN_JOIN_ERROR)).toBeVisible();
  await control.setScenario('rewards', 'normal');
  await press(ids.CAMPAIGN_JOIN_BUTTON);
  await expect.element(page.getByTestId(ids.CAMPAIGN_ACTION)).toBeVisible();

  // The trade is added after joining. Its profit of 90,000 is the amount looked for in the
  // leaderboard, not its volume of 30,000.
  await control.run('rewards', 'addTrade', { volumeUsd: 30_000, pnlUsd: 90_000 });
  await press(ids.LEADERBOARD_VIEW_ALL);
  // The text of the elements runs together without spaces: the title, rank 1, then the member's
  // own row.
  await expect.element(page.getByTestId(ids.LEADERBOARD)).toHaveTextContent(/^Leaderboard1You.*90,000/);
  // Privacy mode is switched on while the leaderboard is open, so the amount must vanish without a
  // reload.
  Engine.context.PreferencesController.setPrivacyMode(true);
  await expect.element(page.getByTestId(ids.LEADERBOARD)).not.toHaveTextContent('90,000');
});

it('leads a member from the home of perps to the running competition', async () => {
  // The banner stands in for the whole home page, and the rewards screens are mounted as tabs
  // beside it.
  const home = PerpsTradingCompetitionBanner;
  await renderFeature({ tabs: screens, sheets: REWARDS_SHEETS, home }, testWallets.funded);
  const { AccountsController, RemoteFeatureFlagController, RewardsController } = Engine.context;
  await RemoteFeatureFlagController.updateRemoteFeatureFlags();
  await RewardsController.optIn([AccountsController.getSelectedAccount()]);
  await page.getByTestId('campaign-tile-perps-trading-running').click();
  // Here the press must lead straight to the details, although this member has not joined the
  // campaign either; in the first test a tile with the same id opened the tour.
  await expectRoute(RouteNames.REWARDS_PERPS_TRADING_CAMPAIGN_DETAILS_VIEW);
});

const { OndoCampaign, Perps, Pitch, Draw } = {
  OndoCampaign: RouteNames.REWARDS_ONDO_CAMPAIGN_DETAILS_VIEW,
  Perps: RouteNames.REWARDS_PERPS_TRADING_CAMPAIGN_DETAILS_VIEW,
  Pitch: RouteNames.REWARDS_PREDICT_THE_PITCH_CAMPAIGN_DETAILS_VIEW,
  Draw: RouteNames.REWARDS_MONEY_ACCOUNT_SWEEPSTAKES_CAMPAIGN_DETAILS_VIEW,
};

// This test comes before those that end the campaigns of the local back ends.
it("enters a participant's money account in the draw, and says when another subscription has done so", async () => {
  const campaignId = 'money-account-sweepstakes-running';
  let address: string | undefined;
  await openAsMember(Draw, { campaignId }, async (subscriptionId) => {
    const { MoneyAccountController, RewardsController } = Engine.context;
    // The money account's address is read from the state only after init has finished.
    await MoneyAccountController.init();
    address = Object.values(MoneyAccountController.state.moneyAccounts)[0]?.address;
    await RewardsController.optInToCampaign(campaignId, subscriptionId);
    // The answer is faked because a conflict needs a second subscription with the same account.
    // The spy is set before the page opens, so it catches the page's own call.
    vi.spyOn(RewardsController, 'registerMoneyAccountBinding').mockResolvedValue('conflict');
  });
  await expect.element(page.getByText('Already in the draw')).toBeVisible();
  expect(Engine.context.RewardsController.registerMoneyAccountBinding).toHaveBeenCalledWith(address, expect.anything());
});

it.each([
  { campaign: 'ondo-holding-running', route: OndoCampaign },
  { campaign: 'perps-trading-running', route: Perps },
  { campaign: 'predict-the-pitch-running', route: Pitch },
  { campaign: 'money-account-sweepstakes-running', route: Draw },
])('notifies the winner of $campaign once, and explains how to get the prize', async ({ campaign, route }) => {
  // The member joins while the campaign still runs; then it is ended and the winners are named.
  // All of this happens before navigation, so the page opens on a finished campaign.
  const { store } = await openAsMember(route, { campaignId: campaign }, async (subscriptionId) => {
    await Engine.context.RewardsController.optInToCampaign(campaign, subscriptionId);
    await control.run('rewards', 'endCampaign', { campaign });
    const { address: account } = Engine.context.AccountsController.getSelectedAccount();
    await control.run('rewards', 'nameWinners', { campaign, winners: [{ account, rank: 3, prizeUsd: 750 }] });
  });
  await expect.element(page.getByTestId('campaign-outcome-toast')).toBeVisible();
  await press(ids.CAMPAIGN_OUTCOME);
  await expect.element(page.getByTestId(ids.WINNING_PRIZE)).toHaveTextContent('$750');
  // The dismissal is polled because it may reach the store after the page has changed. The list
  // must hold exactly one key, and that key must contain the campaign's id.
  await expect
    .poll(() => Object.keys(store.getState().rewards.dismissedCampaignOutcomeToasts))
    .toEqual([expect.stringContaining(campaign)]);
});
