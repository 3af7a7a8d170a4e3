import { CardEntryPoint, type LinkFlowOrigin } from '@nembra/card-controller';
import { useNavigation } from '@react-navigation/native';
import { useCallback, useEffect } from 'react';
import { useSelector, useStore } from 'react-redux';
import { setPendingMoneyAccountCardLink } from '~/actions/card';
import { KestlyticsEvents } from '~/core/Analytics';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectPendingMoneyAccountCardLink } from '~/selectors/card';
import {
  selectCardHomeData,
  selectCardHomeDataStatus,
  selectHasCardholderAccounts,
  selectIsCardAuthenticated,
} from '~/selectors/cardController';
import { selectIsMoneyAccountReady } from '~/selectors/moneyAccountController';
import type { RootState } from '~/store/types';
import { useAnalytics } from '~/util/analytics';
import { CardLinkingFailureReason } from '~/util/card';
import {
  selectCanCardUseMoneyAccount,
  selectIsCardLinkedToMoneyAccount,
  selectIsResidencyBlocked,
} from './selectMoneyCardState';

const { CARD, HOME_TABS, MONEY } = RouteNames;
const ORIGIN: LinkFlowOrigin = {
  screen: HOME_TABS,
  params: { screen: MONEY.ROOT, params: { screen: MONEY.HOME, pop: true } },
  entrypoint: CardEntryPoint.MONEY_LINK_CARD_SHEET,
};

const isVerified = (state: RootState) => selectCardHomeData(state)?.account?.verificationStatus === 'VERIFIED';

/**
 * Starts linking the card to the money account, after a sign-in if needed. A user without a card is offered one. After
 * the sign-in, linking continues by itself.
 */
export function useCardLink(): () => void {
  const { navigate } = useNavigation<NavigationReference>();
  const store = useStore<RootState>();
  const { trackEvent, createEventBuilder } = useAnalytics();

  const openCard = useCallback(() => navigate(CARD.ROOT), [navigate]);
  const openSheet = useCallback(
    (entrypoint: string | undefined) =>
      navigate(MONEY.MODALS.ROOT, { screen: MONEY.MODALS.LINK_CARD_SHEET, params: { entrypoint } }),
    [navigate],
  );
  const tellBlocked = useCallback(
    (entrypoint: string | undefined) => {
      const properties = { entrypoint, reason: CardLinkingFailureReason.RESIDENCY_BLOCKED };
      trackEvent(
        createEventBuilder(KestlyticsEvents.CARD_MONEY_ACCOUNT_LINKING_FAILED).addProperties(properties).build(),
      );
    },
    [trackEvent, createEventBuilder],
  );

  const pending = useSelector(selectPendingMoneyAccountCardLink);
  const isSignedIn = useSelector(selectIsCardAuthenticated);
  const home = useSelector(selectCardHomeData);
  const status = useSelector(selectCardHomeDataStatus);
  const hasAccount = useSelector(selectIsMoneyAccountReady);
  // biome-ignore lint/correctness/useExhaustiveDependencies: it can wait for any of these values.
  useEffect(() => {
    const state = store.getState();
    // Several mounted buttons run this effect; only one may continue.
    const entrypoint = selectPendingMoneyAccountCardLink(state);
    if (!entrypoint || !selectIsCardAuthenticated(state)) return;
    const end = () => store.dispatch(setPendingMoneyAccountCardLink(null));
    const isRead = ['success', 'error'].includes(selectCardHomeDataStatus(state));
    if (!selectIsMoneyAccountReady(state) || selectIsCardLinkedToMoneyAccount(state)) {
      end();
    } else if (!isVerified(state)) {
      if (isRead) end();
    } else if (selectIsResidencyBlocked(state)) {
      tellBlocked(entrypoint);
      end();
      openCard();
    } else if (selectCanCardUseMoneyAccount(state)) {
      end();
      openSheet(entrypoint);
    } else if (isRead) {
      end();
    }
  }, [pending, isSignedIn, home, status, hasAccount, store, openCard, openSheet, tellBlocked]);

  return useCallback(() => {
    const state = store.getState();
    if (!selectIsMoneyAccountReady(state)) return openCard();
    if (selectIsResidencyBlocked(state)) {
      tellBlocked(ORIGIN.entrypoint);
      return openCard();
    }
    if (selectIsCardAuthenticated(state)) {
      const canLink =
        isVerified(state) && !selectIsCardLinkedToMoneyAccount(state) && selectCanCardUseMoneyAccount(state);
      return canLink ? openSheet(ORIGIN.entrypoint) : openCard();
    }
    if (!selectHasCardholderAccounts(state)) {
      // The user may have a card that this wallet does not know, and returns after signing in to it.
      return navigate(CARD.ROOT, { screen: CARD.HOME, params: { postAuthRedirect: ORIGIN } });
    }
    store.dispatch(setPendingMoneyAccountCardLink(ORIGIN.entrypoint ?? null));
    navigate(CARD.ROOT, {
      screen: CARD.HOME,
      params: { screen: CARD.AUTHENTICATION, params: { postAuthRedirect: ORIGIN, showAuthPrompt: true } },
    });
  }, [store, navigate, openCard, openSheet, tellBlocked]);
}
