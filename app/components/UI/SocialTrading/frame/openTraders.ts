import type { HomepageAction } from '~/components/UI/Homepage';
import type { LinkHandler } from '~/core/DeeplinkManager';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { NavigationHolder, type NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames, type RouteParams } from '~/navigation/routes';
import {
  selectAiSocialLeaderboardOnboardingEnabled,
  selectSocialLeaderboardEnabled,
} from '~/selectors/socialLeaderboard';
import { showAlert } from '~/util/alert';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';

const { SOCIAL_LEADERBOARD } = RouteNames;
const { SOCIAL_LEADERBOARD_ONBOARDING_SHOWN, TRUE } = StorageKeyNames;

export const hasSeenSocialLeaderboardOnboarding = (): boolean =>
  KeyValueStorage.getItemSync(SOCIAL_LEADERBOARD_ONBOARDING_SHOWN) === TRUE;

export const noteSocialLeaderboardOnboardingSeen = (): void =>
  KeyValueStorage.setItemSync(SOCIAL_LEADERBOARD_ONBOARDING_SHOWN, TRUE);

export const resetSocialLeaderboardOnboardingSeen = (): Promise<void> =>
  KeyValueStorage.removeItem(SOCIAL_LEADERBOARD_ONBOARDING_SHOWN);

export const shouldShowSocialLeaderboardOnboarding = (): boolean =>
  selectAiSocialLeaderboardOnboardingEnabled(ReduxService.store.getState()) && !hasSeenSocialLeaderboardOnboarding();

/** Opens the traders. Who is new there is told first what it is about. */
export function navigateToSocialLeaderboard(
  navigate: NavigationReference['navigate'],
  params?: RouteParams[typeof SOCIAL_LEADERBOARD.VIEW],
): void {
  if (shouldShowSocialLeaderboardOnboarding()) navigate(SOCIAL_LEADERBOARD.ONBOARDING);
  else navigate(SOCIAL_LEADERBOARD.VIEW, params);
}

/** The home's button. */
export const tradersAction: HomepageAction = {
  isOffered: selectSocialLeaderboardEnabled,
  open: (navigate) => navigateToSocialLeaderboard(navigate, { source: 'home' }),
};

function openWhereOffered(open: (navigate: NavigationReference['navigate']) => void): void {
  const { navigation } = NavigationHolder;
  if (selectSocialLeaderboardEnabled(ReduxService.store.getState()) && navigation) open(navigation.navigate);
  else showAlert({ title: strings('social_leaderboard.off_title'), message: strings('social_leaderboard.off') });
}

/** `top-traders`: where they begin. */
export const topTradersLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.traders'),
  open: async () => openWhereOffered((navigate) => navigateToSocialLeaderboard(navigate)),
};

/** `social-trader-position?positionId=...`: what a trader holds. Without an id the traders. */
export const traderPositionLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.trader_position'),
  async open({ params: { positionId } }) {
    const isNamed = typeof positionId === 'string' && /^[\w.:-]{1,200}$/.test(positionId);
    openWhereOffered((navigate) =>
      isNamed
        ? navigate(SOCIAL_LEADERBOARD.POSITION, { positionId, source: 'deep_link' })
        : navigateToSocialLeaderboard(navigate),
    );
  },
};
