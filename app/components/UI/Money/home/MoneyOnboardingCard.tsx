import { CardEntryPoint } from '@nembra/card-controller';
import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { KestlyticsEvents } from '~/core/Analytics';
import { englishText, strings, type TextKey } from '~/locales/i18n';
import { selectCardActiveProviderId } from '~/selectors/cardController';
import { useAnalytics } from '~/util/analytics';
import { CardActions, CardScreens, withCardProvider } from '~/util/card';
import { BOTTOM_SHEET_NAMES, MONEY_ONBOARDING_STEP_ACTIONS, SCREEN_NAMES, useMoneyAnalytics } from '../analytics';
import type { MoneyNembraCardMode } from '../card/deriveMoneyNembraCardMode';
import { useCardLink } from '../card/useCardLink';
import { useStartDeposit } from '../deposit/useStartDeposit';
import { useVaultApy } from '../queries/useVaultApy';
import {
  MoneyNextBestActionParallax,
  PARALLAX_ARTBOARD_CARD,
  PARALLAX_ARTBOARD_FUND,
} from './MoneyNextBestActionParallax';
import { StepperCard } from './StepperCard';
import { STEPPER_IDS, useOnboardingStep } from './useOnboardingStep';

export const MONEY_ONBOARDING_STEPS = 2;

type MoneyOnboardingCardProps = { isFunded: boolean; cardMode: MoneyNembraCardMode | undefined };

/** The first two steps with a new account: deposit money, then get a card. */
export function MoneyOnboardingCard({ isFunded, cardMode }: MoneyOnboardingCardProps) {
  const { currentStep, incrementStep, isVisible } = useOnboardingStep({
    stepperId: STEPPER_IDS.MONEY,
    totalSteps: MONEY_ONBOARDING_STEPS,
  });
  // Step one is done once the account has money, step two once a card pays from it.
  const isDone = currentStep === 0 ? isFunded : cardMode === 'manage';
  useEffect(() => {
    if (isVisible && isDone) incrementStep();
  }, [isVisible, isDone, incrementStep]);
  if (!isVisible || isDone) return null;
  if (currentStep === 0) return <DepositStep />;
  return cardMode === 'link' || cardMode === 'upsell' ? (
    <CardStep step={currentStep} cardState={cardMode} onSkip={incrementStep} />
  ) : null;
}

function DepositStep() {
  const { trackOnboardingEvent } = useMoneyAnalytics({ screenName: SCREEN_NAMES.MONEY_HOME });
  const startDeposit = useStartDeposit();
  const { apyText } = useVaultApy();
  const deposit = () => {
    trackOnboardingEvent({
      step: 1,
      step_title: englishText('money.onboarding.step_1.title_no_apy'),
      total_steps: MONEY_ONBOARDING_STEPS,
      step_action: MONEY_ONBOARDING_STEP_ACTIONS.DEPOSIT_INITIATED,
      redirect_target: SCREEN_NAMES.MONEY_DEPOSIT,
    });
    void startDeposit();
  };
  return (
    <StepperCard
      step={0}
      totalSteps={MONEY_ONBOARDING_STEPS}
      illustration={<MoneyNextBestActionParallax artboard={PARALLAX_ARTBOARD_FUND} />}
      title={
        apyText
          ? strings('money.onboarding.step_1.title', { apy: apyText })
          : strings('money.onboarding.step_1.title_no_apy')
      }
      text={strings('money.onboarding.step_1.text')}
      primary={{ label: strings('money.onboarding.step_1.button'), onPress: deposit }}
      testID="money-onboarding-card"
    />
  );
}

function CardStep({ step, cardState, onSkip }: { step: number; cardState: 'link' | 'upsell'; onSkip: () => void }) {
  const isLink = cardState === 'link';
  const { trackOnboardingEvent } = useMoneyAnalytics({ screenName: SCREEN_NAMES.MONEY_HOME });
  const { trackEvent, createEventBuilder } = useAnalytics();
  const providerId = useSelector(selectCardActiveProviderId);
  const linkCard = useCardLink();
  const title: TextKey = isLink ? 'money.onboarding.step_2.title_link' : 'money.onboarding.step_2.title_get';

  const report = (action: string, step_action: string, redirect_target?: string) => {
    trackOnboardingEvent({
      step: step + 1,
      step_title: strings(title),
      total_steps: MONEY_ONBOARDING_STEPS,
      step_action,
      ...(redirect_target && { redirect_target }),
    });
    const properties = withCardProvider(providerId, {
      screen: CardScreens.MONEY_HOME,
      entrypoint: CardEntryPoint.MONEY_HOME_ONBOARDING_CARD,
      action,
      card_state: cardState,
    });
    trackEvent(createEventBuilder(KestlyticsEvents.CARD_BUTTON_CLICKED).addProperties(properties).build());
  };
  const goOn = () => {
    const { LINK_CARD, GET_CARD } = MONEY_ONBOARDING_STEP_ACTIONS;
    const { CARD_LINK_SHEET, CARD_AUTH_SHEET } = BOTTOM_SHEET_NAMES;
    report(
      CardActions.MONEY_ACCOUNT_ONBOARDING_CARD_PRIMARY_BUTTON,
      isLink ? LINK_CARD : GET_CARD,
      isLink ? CARD_LINK_SHEET : CARD_AUTH_SHEET,
    );
    linkCard();
  };
  const skip = () => {
    report(CardActions.MONEY_ACCOUNT_ONBOARDING_CARD_SKIP_BUTTON, MONEY_ONBOARDING_STEP_ACTIONS.SKIPPED);
    onSkip();
  };
  return (
    <StepperCard
      step={step}
      totalSteps={MONEY_ONBOARDING_STEPS}
      illustration={<MoneyNextBestActionParallax artboard={PARALLAX_ARTBOARD_CARD} />}
      title={strings(title)}
      text={strings(isLink ? 'money.onboarding.step_2.text_link' : 'money.onboarding.step_2.text_get')}
      primary={{
        label: strings(isLink ? 'money.onboarding.step_2.button_link' : 'money.onboarding.step_2.button_get'),
        onPress: goOn,
      }}
      skip={{ label: strings('money.onboarding.step_2.skip'), onPress: skip }}
      testID="money-onboarding-card"
    />
  );
}
