import { ToastSeverity, toast } from '@nembra/design-system';
import { CURRENCY_SYMBOLS } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { useSharedValue } from 'react-native-reanimated';
import { useSelector, useStore } from 'react-redux';
import { openSwaps } from '~/components/UI/Bridge';
import { goToBuy } from '~/components/UI/Ramp';
import { useEnableNotifications } from '~/hooks/notifications/useEnableNotifications';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { openReceive } from '~/screens/Accounts';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import type { RootState } from '~/store/types';
import { RAMPS_BUY_CUF_SURFACE } from '~/util/ramps';
import { SwapBridgeNavigationLocation } from '~/util/swaps';
import { useWalletHomeOnboardingFundRampIntent } from './fundIntent';
import { StepCard, type StepCardProps } from './StepCard';
import {
  WALLET_HOME_ONBOARDING_ALL_STEPS,
  walletHomeOnboardingCappedVisualStepIndex,
  walletHomeOnboardingShouldHoldRenderForDroppedStep,
} from './steps';
import { WalletHomeOnboardingStepsSelectors as ids } from './testIds';
import { useWalletHomeOnboardingChecklistTradePress } from './tradePair';
import { type Checklist, useChecklist } from './useChecklist';

/** Leads a new wallet through its first steps, one at a time. */
export function WalletHomeOnboardingSteps({ isFirstPage }: { isFirstPage: boolean }) {
  const checklist = useChecklist();
  const { steps, stepIndex, includeNotificationsStep, hasFunds, isHeld, track } = checklist;
  const currency = useSelector(selectCurrentCurrency);
  const progress = useSharedValue(0);
  const isDropped = walletHomeOnboardingShouldHoldRenderForDroppedStep({
    displayStepIndex: stepIndex,
    stepCount: steps.length,
    includeNotificationsStep,
  });
  // If the current step is removed from the list while it is visible, it stays until it ends.
  const shown = isDropped ? WALLET_HOME_ONBOARDING_ALL_STEPS : steps;
  const index = walletHomeOnboardingCappedVisualStepIndex(stepIndex, shown.length);
  const { kind, buttonLayout } = shown[index] ?? WALLET_HOME_ONBOARDING_ALL_STEPS[0];
  // An imported wallet may already have funds: its first step is skipped without being shown.
  const [wasFundedBefore] = useState(hasFunds);
  const isShown = !(wasFundedBefore && kind === 'fund');
  useEffect(() => {
    if (isShown) track(kind, 'shown');
  }, [track, kind, isShown]);
  if (!isShown) return null;

  const Step = STEPS[kind];
  return (
    <View testID={ids.CONTAINER}>
      <Step
        checklist={checklist}
        kind={kind}
        stepIndex={index}
        stepCount={shown.length}
        progress={progress}
        isHeld={isHeld || isDropped}
        coin={isFirstPage ? (CURRENCY_SYMBOLS[currency] ?? currency.toUpperCase()) : undefined}
        onSkip={buttonLayout === 'skip_and_primary_row' ? () => checklist.skip(kind) : undefined}
      />
    </View>
  );
}

type StepProps = Omit<StepCardProps, 'onPrimary'> & { checklist: Checklist };

function FundStep({ checklist, ...card }: StepProps) {
  const { navigate } = useNavigation<NavigationReference>();
  const store = useStore<RootState>();
  const { rampIntent } = useWalletHomeOnboardingFundRampIntent();
  const onFundPrimaryPress = () => goToBuy(rampIntent, { surface: RAMPS_BUY_CUF_SURFACE.EMPTY_STATE });
  return (
    <StepCard
      {...card}
      onPrimary={() => void checklist.press('fund', { onFundPrimaryPress })}
      onReceive={() => openReceive(navigate, store.getState())}
    />
  );
}

function TradeStep({ checklist, ...card }: StepProps) {
  const { navigate } = useNavigation<NavigationReference>();
  const store = useStore<RootState>();
  const onTradePrimaryPress = useWalletHomeOnboardingChecklistTradePress(
    useCallback(
      (sourceToken, destToken, _amount, _tests, sourcePage) => {
        const location = SwapBridgeNavigationLocation.MainView;
        openSwaps(navigate, store.getState(), { location, sourcePage, sourceToken, destToken });
      },
      [navigate, store],
    ),
  );
  return <StepCard {...card} onPrimary={() => void checklist.press('trade', { onTradePrimaryPress })} />;
}

function NotificationsStep({ checklist, ...card }: StepProps) {
  const { enableNotifications } = useEnableNotifications();
  const isAsking = useRef(false);
  const onNotificationsPrimaryPress = async () => {
    if (isAsking.current) return false;
    isAsking.current = true;
    try {
      await enableNotifications();
      return true;
    } catch {
      toast({ title: strings('wallet.home_onboarding_steps.notifications_failed'), severity: ToastSeverity.Danger });
      return false;
    } finally {
      isAsking.current = false;
    }
  };
  return (
    <StepCard {...card} onPrimary={() => void checklist.press('notifications', { onNotificationsPrimaryPress })} />
  );
}

const STEPS = { fund: FundStep, trade: TradeStep, notifications: NotificationsStep } as const;
