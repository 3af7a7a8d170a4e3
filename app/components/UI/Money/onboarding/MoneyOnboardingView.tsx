/*
 * Walks the user through `STEPS`, then hands over to `useFinishOnboarding`. A press on the footer
 * button before the last step only sets `isBetween`, which fades the content out; a timer then
 * swaps the step and clears the flag, which fades the new content in. The last step's button and
 * the close button both leave through `end`, which reports the action and runs `finish`. `step`
 * counts from 0 here and from 1 in texts and reports.
 */
import {
  Button,
  ButtonIcon,
  Screen,
  Text,
  TextColor,
  TextVariant,
  useReducedMotion,
  useTailwind,
  useTimedValue,
} from '@nembra/design-system';
import { type ComponentType, useCallback, useEffect, useRef, useState } from 'react';
import { Animated, View } from 'react-native';
import { strings, type TextKey } from '~/locales/i18n';
import { ImpactMoment, playImpact } from '~/util/haptics';
import { MONEY_ONBOARDING_STEP_ACTIONS, SCREEN_NAMES, useMoneyAnalytics } from '../analytics';
import { useVaultApy } from '../queries/useVaultApy';
import { MoneyOnboardingViewTestIds as ids } from '../testIds';
import { apyDigitCount } from './apyDigitCount';
import { ApyFigure, CardScene, GrowthScene, KeysScene } from './scenes';
import { useFinishOnboarding } from './useFinishOnboarding';

type Step = { title: TextKey; text: TextKey; Scene: ComponentType };

const STEPS: readonly Step[] = [
  { title: 'money.onboarding.intro.earn_title', text: 'money.onboarding.intro.earn_text', Scene: GrowthScene },
  { title: 'money.onboarding.intro.spend_title', text: 'money.onboarding.intro.spend_text', Scene: CardScene },
  { title: 'money.onboarding.intro.keep_title', text: 'money.onboarding.intro.keep_text', Scene: KeysScene },
];
/**
 * Shared by the fade and the timer that swaps the step, so that the text changes once it has faded
 * out.
 */
const OVERLAY_MS = 200;

/** The introduction to the money account, in a few steps. */
export function MoneyOnboardingView() {
  const tw = useTailwind();
  const { finish, isForDeposit } = useFinishOnboarding();
  const { apyText } = useVaultApy();
  const { trackOnboardingEvent } = useMoneyAnalytics({ screenName: SCREEN_NAMES.MONEY_ONBOARDING });
  const isStill = useReducedMotion();
  const [step, setStep] = useState(0);
  const [isBetween, setBetween] = useState(false);
  const visibility = useTimedValue(isBetween ? 0 : 1, { durationMs: OVERLAY_MS });
  // A ref and not state, because it must take effect at once: a second press can arrive before the
  // next render.
  const isOver = useRef(false);

  // Memoised because the effect below depends on it. A new function on each render would report
  // the same step as viewed again and again.
  const report = useCallback(
    (index: number, step_action: string, redirect_target?: string) => {
      // `redirect_target` is left out of the event when there is none, as for a viewed step.
      trackOnboardingEvent({
        step: index + 1,
        step_title: strings((STEPS[index] as Step).title),
        total_steps: STEPS.length,
        step_action,
        ...(redirect_target && { redirect_target }),
      });
    },
    [trackOnboardingEvent],
  );
  useEffect(() => report(step, MONEY_ONBOARDING_STEP_ACTIONS.VIEWED), [report, step]);
  useEffect(() => {
    if (!isBetween) return;
    const timer = setTimeout(
      () => {
        // Capped at the last index, so `STEPS[step]` exists and the casts to `Step` hold. The flag
        // is cleared in the same callback, so the new content is in place when the opacity returns
        // to 1.
        setStep((index) => Math.min(index + 1, STEPS.length - 1));
        setBetween(false);
      },
      isStill ? 0 : OVERLAY_MS,
    );
    // Cancels a pending swap on unmount. If the reduced motion setting changes during a swap, the
    // effect runs again with the new delay.
    return () => clearTimeout(timer);
  }, [isBetween, isStill]);

  const end = (step_action: string) => {
    // A second press would start a second deposit.
    if (isOver.current) return;
    isOver.current = true;
    void playImpact(ImpactMoment.PageNavigation);
    // Names the place `finish` is about to lead to, and is sent before it navigates.
    report(step, step_action, isForDeposit ? SCREEN_NAMES.MONEY_DEPOSIT : SCREEN_NAMES.MONEY_HOME);
    // Releases the lock whether `finish` succeeds or fails, so a user who comes back can press
    // again.
    void finish().finally(() => {
      isOver.current = false;
    });
  };
  const isLast = step === STEPS.length - 1;
  const goOn = () => {
    if (isLast) return end(MONEY_ONBOARDING_STEP_ACTIONS.COMPLETED);
    // Ignores presses during the fade, so one swap moves on by exactly one step.
    if (isBetween) return;
    void playImpact(ImpactMoment.PageNavigation);
    setBetween(true);
  };

  const { title, text, Scene } = STEPS[step] as Step;
  return (
    <Screen
      header={
        <View style={tw('min-h-14 flex-row items-center gap-6 px-6')}>
          <View style={tw('flex-1')}>
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
              {strings('money.onboarding.step_of', { step: step + 1, total: STEPS.length })}
            </Text>
          </View>
          <ButtonIcon
            iconName="Close"
            accessibilityLabel={strings('money.onboarding.intro.exit')}
            onPress={() => end(MONEY_ONBOARDING_STEP_ACTIONS.EXITED)}
            twClassName="-mr-2"
            testID="money-onboarding-exit"
          />
        </View>
      }
      footer={
        <View testID={ids.OVERLAY_FOOTER}>
          <Button size="lg" isFullWidth onPress={goOn} testID="money-onboarding-next">
            {strings(
              isLast
                ? isForDeposit
                  ? 'money.onboarding.intro.finish_deposit'
                  : 'money.onboarding.intro.finish'
                : 'money.onboarding.intro.next',
            )}
          </Button>
        </View>
      }
      testID="money-onboarding-view"
    >
      <Animated.View style={[tw('flex-1 justify-between gap-8'), { opacity: visibility }]}>
        <View style={tw('gap-3')} testID={ids.OVERLAY_CONTENT}>
          <Text variant={TextVariant.PageHeading} accessibilityRole="header" testID={ids.OVERLAY_TITLE}>
            {strings(title)}
          </Text>
          <Text color={TextColor.TextAlternative}>{strings(text)}</Text>
          {step === 0 && apyText ? (
            <ApyFigure
              apyText={apyText}
              label={strings('money.onboarding.intro.apy_label')}
              digits={apyDigitCount(apyText)}
            />
          ) : null}
        </View>
        <View aria-hidden importantForAccessibility="no-hide-descendants" testID={ids.RIVE_ANIMATION}>
          <Scene key={step} />
        </View>
      </Animated.View>
    </Screen>
  );
}
