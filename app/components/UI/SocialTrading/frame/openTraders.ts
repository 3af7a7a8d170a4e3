/*
 * Decides which screen opens when the user comes to the traders from the home screen or from a
 * deep link. The home button goes straight to navigateToSocialLeaderboard, which picks the
 * introduction or the leaderboard. The two links first pass openWhereOffered, which may wait for
 * the feature flags and then either calls the opening function it was given or shows an alert.
 */
import { withTimeLimit } from '@nembra/controller-host';
import type { HomepageAction } from '~/components/UI/Homepage';
import type { LinkHandler, OpenedLink } from '~/core/DeeplinkManager';
import { EngineHolder } from '~/core/Engine/holder';
import { EngineService } from '~/core/EngineService';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { NavigationHolder, type NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames, type RouteParams } from '~/navigation/routes';
import {
  selectAiSocialLeaderboardOnboardingEnabled,
  selectSocialLeaderboardEnabled,
} from '~/selectors/socialLeaderboard';
import { showAlert } from '~/util/alert';
import { openInMain } from '~/util/navigation/openInMain';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';

const { SOCIAL_LEADERBOARD } = RouteNames;
const { SOCIAL_LEADERBOARD_ONBOARDING_SHOWN, TRUE } = StorageKeyNames;

/**
 * Reads storage synchronously, so the choice of screen needs no waiting. A missing value, or one
 * other than TRUE, counts as not seen.
 */
export const hasSeenSocialLeaderboardOnboarding = (): boolean =>
  KeyValueStorage.getItemSync(SOCIAL_LEADERBOARD_ONBOARDING_SHOWN) === TRUE;

export const noteSocialLeaderboardOnboardingSeen = (): void =>
  KeyValueStorage.setItemSync(SOCIAL_LEADERBOARD_ONBOARDING_SHOWN, TRUE);

export const resetSocialLeaderboardOnboardingSeen = (): Promise<void> =>
  KeyValueStorage.removeItem(SOCIAL_LEADERBOARD_ONBOARDING_SHOWN);

/**
 * The flag is tested first: while it is off, storage isn't read and the introduction is skipped
 * for everyone.
 */
export const shouldShowSocialLeaderboardOnboarding = (): boolean =>
  selectAiSocialLeaderboardOnboardingEnabled(ReduxService.store.getState()) && !hasSeenSocialLeaderboardOnboarding();

/** Opens the traders' screen; new users see the introduction first. */
export function navigateToSocialLeaderboard(
  navigate: NavigationReference['navigate'],
  params?: RouteParams[typeof SOCIAL_LEADERBOARD.VIEW],
): void {
  // The introduction is opened without `params`, so a source passed in reaches only the
  // leaderboard.
  if (shouldShowSocialLeaderboardOnboarding()) navigate(SOCIAL_LEADERBOARD.ONBOARDING);
  else navigate(SOCIAL_LEADERBOARD.VIEW, params);
}

/** The button on the home screen. */
export const tradersAction: HomepageAction = {
  isOffered: selectSocialLeaderboardEnabled,
  open: (navigate) => navigateToSocialLeaderboard(navigate, { source: 'home' }),
};

/**
 * The longest that a link waits for the feature flags, in milliseconds.
 */
const FLAGS_PATIENCE_MS = 5_000;

async function openWhereOffered(
  { mayStillOpen }: Pick<OpenedLink, 'mayStillOpen'>,
  open: (navigate: NavigationReference['navigate']) => void,
): Promise<void> {
  // A function and not a value, because the flag is read twice: before the update and again after
  // it.
  const isOffered = () => selectSocialLeaderboardEnabled(ReduxService.store.getState());
  if (!isOffered()) {
    // A user may open a signal just after the first start, before the feature flags have loaded.
    const asking = EngineHolder.context.RemoteFeatureFlagController.updateRemoteFeatureFlags();
    // A failed update becomes `undefined` instead of rejecting, so the flag that is then in the
    // store still decides what happens.
    await withTimeLimit(
      asking.catch(() => undefined),
      FLAGS_PATIENCE_MS,
      () => undefined,
    );
    // isOffered reads the Redux store and not the controller, so new flags must have reached the
    // store before the check below.
    EngineService.flushState();
    // The wait can last seconds. If the link may no longer open by then, it ends without a screen
    // or an alert.
    if (!mayStillOpen()) return;
  }
  // Read after the wait, so that a navigation which became ready in the meantime is used.
  const { navigation } = NavigationHolder;
  if (isOffered() && navigation) open((screen, params) => openInMain(navigation, { screen, params }));
  else showAlert({ title: strings('social_leaderboard.off_title'), message: strings('social_leaderboard.off') });
}

/** `top-traders`: opens the leaderboard. */
export const topTradersLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.traders'),
  open: (link) => openWhereOffered(link, (navigate) => navigateToSocialLeaderboard(navigate)),
};

/** `social-trader-position?positionId=...`: opens a trader's position, or the leaderboard if there is no id. */
export const traderPositionLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.trader_position'),
  async open(link) {
    const { positionId } = link.params;
    // Accepts 1 to 200 letters, digits, underscores, dots, colons or hyphens. 'abc:12' opens that
    // position; 'a/b', an empty ID or a value that isn't a string opens the leaderboard.
    const isNamed = typeof positionId === 'string' && /^[\w.:-]{1,200}$/.test(positionId);
    await openWhereOffered(link, (navigate) =>
      isNamed
        ? navigate(SOCIAL_LEADERBOARD.POSITION, { positionId, source: 'deep_link' })
        : navigateToSocialLeaderboard(navigate),
    );
  },
};
