import type { LinkHandler } from '~/core/DeeplinkManager';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { type RouteName, RouteNames } from '~/navigation/routes';
import { selectCardFeatureFlag, selectIsCardAuthenticated } from '~/selectors/cardController';
import { showAlert } from '~/util/alert';
import { openInMain } from '~/util/navigation/openInMain';

const { CARD } = RouteNames;

export const cardHomeLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.card'),
  open: () => openCard(),
};

/** A user who already has a card sees it, whatever the link says. */
export const cardOnboardingLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.card_application'),
  open: () => openCard(selectIsCardAuthenticated(ReduxService.store.getState()) ? undefined : CARD.ONBOARDING.ROOT),
};

function openCard(screen?: RouteName): void {
  const { navigation } = NavigationHolder;
  if (!selectCardFeatureFlag(ReduxService.store.getState()) || !navigation) {
    showAlert({ title: strings('card.link.title'), message: strings('card.link.unavailable') });
    return;
  }
  openInMain(navigation, { screen: CARD.ROOT, params: { screen: CARD.HOME, ...(screen && { params: { screen } }) } });
}
