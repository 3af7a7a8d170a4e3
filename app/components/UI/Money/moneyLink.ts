/*
 * Answers a deep link to the money account. If the account is not offered, an alert appears and
 * navigation stays as it is; otherwise the money tab opens.
 */
import type { LinkHandler } from '~/core/DeeplinkManager';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { selectIsMoneyAccountOffered } from '~/selectors/moneyAccountEligibility';
import { showAlert } from '~/util/alert';
import { openMoneySheet, openMoneyTab } from './navigation';
import { selectIsMoneyOnboardingDue } from './onboarding/redirectToOnboardingIfNeeded';

export const moneyLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.money'),
  open: () => {
    const state = ReduxService.store.getState();
    if (!selectIsMoneyAccountOffered(state)) {
      showAlert({ title: strings('money.title'), message: strings('money.deeplink.unavailable') });
      return;
    }
    // The tab comes first: opening it closes the screens above it, which would include the sheet.
    openMoneyTab('link');
    if (selectIsMoneyOnboardingDue(state)) openMoneySheet(RouteNames.MONEY.MODALS.DEEPLINK_SHEET);
  },
};
