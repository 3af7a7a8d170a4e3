/*
 * Holds the state and actions behind the checklist. Focus, holdings and the stored step index flow
 * into a StepKeeper, which calls back to advance the step or to change isHeld; skip and presses
 * that are not deferred advance through the same ref. Advancing writes the next index or the
 * completion to the store, and the index comes back through the selector. A deferred press has a
 * fixed order: defer, then the caller's handler, then settle.
 */
import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { setWalletHomeOnboardingSteps } from '~/actions/onboarding';
import { pushPrePromptAnswered } from '~/actions/pushPermission';
import { useHomepageScrollContext } from '~/components/UI/Homepage';
import { useBalanceRefresh } from '~/components/UI/Tokens';
import { KestlyticsEvents } from '~/core/Analytics';
import { useHoldings } from '~/hooks/useHoldings';
import { selectPushNotificationOsPromptRequested } from '~/selectors/notificationServices';
import type { RootState } from '~/store/types';
import { useAnalytics } from '~/util/analytics';
import { hasTestOverrides } from '~/util/environment';
import { StepKeeper } from './StepKeeper';
import {
  type ChecklistActions,
  type ChecklistStepKind,
  WALLET_HOME_ONBOARDING_CHECKLIST_INTERACTION_TYPE,
  WALLET_HOME_ONBOARDING_POST_NAV_RESUME_HOLD_MS,
  walletHomeOnboardingPrimaryDeferDecision,
  walletHomeOnboardingStepKindToHomeViewedSectionName,
  walletHomeOnboardingVisibleSteps,
} from './steps';

export function useWalletHomeOnboardingVisibleSteps() {
  // The list shrinks from three steps to two once this flag is set, possibly while the third step
  // is current. useChecklist covers that case with hasDropped.
  const includeNotificationsStep = !useSelector(selectPushNotificationOsPromptRequested);
  const steps = useMemo(
    () => walletHomeOnboardingVisibleSteps({ includeNotificationsStep }),
    [includeNotificationsStep],
  );
  return { includeNotificationsStep, steps };
}

/** Refreshes the balance once while the checklist is mounted. */
export function useWalletHomeOnboardingBalanceRefreshEffect({ enabled }: { enabled: boolean }): void {
  const { refreshBalance } = useBalanceRefresh();
  const hasAsked = useRef(false);
  useEffect(() => {
    // The ref is set before the request and is not reset, so neither a failed refresh nor a later
    // return to the home asks again.
    if (!enabled || hasAsked.current) return;
    hasAsked.current = true;
    refreshBalance().catch(() => {});
  }, [enabled, refreshBalance]);
}

/** The user's current step, and the actions that advance it. */
export function useChecklist() {
  const dispatch = useDispatch();
  const isFocused = useIsFocused();
  const { amounts, isEmpty } = useHoldings();
  // Funds count only when the amounts are known. While they load, hasFunds is false and
  // isWaitingForBalance is true, which lets the keeper tell an unknown balance from an empty one.
  const hasFunds = amounts === 'known' && !isEmpty;
  const isWaitingForBalance = amounts === 'loading';
  const stepIndex = useSelector((state: RootState) => state.onboarding.walletHomeOnboardingSteps.stepIndex);
  const { steps, includeNotificationsStep } = useWalletHomeOnboardingVisibleSteps();
  const [isHeld, setHeld] = useState(false);
  const [hasOpenedBuy, setOpenedBuy] = useState(false);
  useWalletHomeOnboardingBalanceRefreshEffect({ enabled: hasOpenedBuy && isFocused && !hasFunds });

  const goOn = () => {
    // With three steps, index 0 stores 1. Index 2 gives 3, which reaches steps.length, so the
    // checklist is marked completed and the index stays 2.
    const next = stepIndex + 1;
    const isDone = next >= steps.length;
    dispatch(
      setWalletHomeOnboardingSteps(
        isDone ? { suppressedReason: 'completed', stepIndex } : { suppressedReason: null, stepIndex: next },
      ),
    );
  };
  const latest = useRef(goOn);
  // Replaced on every render, because the keeper, the timer and a press that awaits its handler
  // outlive the render that created them. Through the ref they advance from the current stepIndex
  // and not from an old one.
  latest.current = goOn;
  // Navigation can be asked between renders, when the isFocused value last given to the keeper may
  // be out of date.
  const { isFocused: isInFront } = useNavigation();
  const [keeper] = useState(() => new StepKeeper({ advance: () => latest.current(), setHeld, isInFront }));
  useEffect(() => () => keeper.destroy(), [keeper]);
  useEffect(() => {
    // With test overrides the keeper gets no facts, and press advances directly instead of
    // deferring.
    if (hasTestOverrides) return;
    keeper.update({ isFocused, hasFunds, isWaitingForBalance, stepIndex });
  }, [keeper, isFocused, hasFunds, isWaitingForBalance, stepIndex]);

  // The phone has asked about notifications from another screen, so the last step is no longer needed.
  const hasDropped = stepIndex >= steps.length && !isHeld && isFocused;
  // The dropped step stays for 900 ms on the focused home. Then index 2 in a list of two gives 3,
  // which is past the end, so the checklist completes. Leaving the home clears the timer, and a
  // return starts it afresh.
  useEffect(() => {
    if (!hasDropped) return;
    const timer = setTimeout(() => latest.current(), WALLET_HOME_ONBOARDING_POST_NAV_RESUME_HOLD_MS);
    return () => clearTimeout(timer);
  }, [hasDropped]);

  const track = useTrackChecklist();
  /** Once the user has answered this step, the home does not ask about notifications again. */
  const noteAnswer = useCallback(
    (kind: ChecklistStepKind) => {
      if (kind === 'notifications') dispatch(pushPrePromptAnswered());
    },
    [dispatch],
  );
  /**
   * `run` resolves to whether the step is done. This counts only when no screen has opened from which the user returns.
   */
  const press = useCallback(
    async (kind: ChecklistStepKind, actions: ChecklistActions) => {
      track(kind, 'primary');
      noteAnswer(kind);
      const decision = walletHomeOnboardingPrimaryDeferDecision({ hasTestOverrides, kind, ...actions });
      const run = {
        fund: actions.onFundPrimaryPress,
        trade: actions.onTradePrimaryPress,
        notifications: actions.onNotificationsPrimaryPress,
      }[kind];
      // Comes before the handler, because the handler may open a screen at once and the keeper
      // must already be waiting for the return.
      if (decision.shouldDeferAdvanceUntilReturn) keeper.defer({ isFundFlow: decision.fundOpensOnramp });
      // Enables the balance refresh, which still waits until the home is focused and has no funds.
      if (decision.fundOpensOnramp) setOpenedBuy(true);
      let isDone = false;
      try {
        // Only an exact true counts as done. A missing handler, another value or a rejection
        // leaves isDone false.
        isDone = (await run?.()) === true;
      } catch {
        // The called function has already shown the error.
      }
      // A press that was not deferred advances whatever the handler returned, even if it threw.
      if (decision.shouldDeferAdvanceUntilReturn) keeper.settle({ isDone });
      else latest.current();
    },
    [keeper, noteAnswer, track],
  );
  const skip = useCallback(
    (kind: ChecklistStepKind) => {
      track(kind, 'skip');
      noteAnswer(kind);
      latest.current();
    },
    [noteAnswer, track],
  );
  return { steps, stepIndex, includeNotificationsStep, hasFunds, isHeld, press, skip, track };
}

export type Checklist = ReturnType<typeof useChecklist>;

function useTrackChecklist() {
  const home = useHomepageScrollContext();
  const current = useRef(home);
  // The event reads the homepage context from the ref when it is sent, so a new visit does not
  // change the identity of the callback.
  current.current = home;
  const { trackEvent, createEventBuilder } = useAnalytics();
  return useCallback(
    (kind: ChecklistStepKind, action: 'shown' | 'primary' | 'skip') => {
      const { entryPoint, appSessionId, visitId } = current.current;
      const properties = {
        interaction_type: WALLET_HOME_ONBOARDING_CHECKLIST_INTERACTION_TYPE,
        location: 'home',
        section_name: walletHomeOnboardingStepKindToHomeViewedSectionName(kind),
        action,
        entry_point: entryPoint,
        app_session_id: appSessionId,
        visit_number: visitId,
      };
      trackEvent(createEventBuilder(KestlyticsEvents.HOME_VIEWED).addProperties(properties).build());
    },
    [trackEvent, createEventBuilder],
  );
}
