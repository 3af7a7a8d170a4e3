import {
  Button,
  ButtonRow,
  ButtonSize,
  ButtonVariant,
  Icon,
  type IconName,
  ProgressRuler,
  Text,
  TextColor,
  TextVariant,
  useReducedMotion,
  useTailwind,
} from '@nembra/design-system';
import { useEffect } from 'react';
import { View } from 'react-native';
import type { SharedValue } from 'react-native-reanimated';
import { FirstCoin } from '~/components/UI/Homepage';
import { strings } from '~/locales/i18n';
import { animateWalletHomeOnboardingProgressRatio } from './progress';
import type { ChecklistStepKind } from './steps';
import { walletHomeOnboardingProgressDenominator, walletHomeOnboardingProgressRatioForStep } from './steps';
import { WalletHomeOnboardingStepsSelectors as ids } from './testIds';

export const walletHomeOnboardingTitleForStep = (kind: ChecklistStepKind) =>
  strings(`wallet.home_onboarding_steps.${kind}_title`);
export const walletHomeOnboardingSubtitleForStep = (kind: ChecklistStepKind) =>
  strings(`wallet.home_onboarding_steps.${kind}_subtitle`);
export const walletHomeOnboardingPrimaryLabelForStep = (kind: ChecklistStepKind) =>
  strings(`wallet.home_onboarding_steps.${kind}_primary`);

const GLYPHS: Record<ChecklistStepKind, IconName> = { fund: 'Add', trade: 'Trade', notifications: 'Notification' };

export type StepCardProps = {
  kind: ChecklistStepKind;
  stepIndex: number;
  stepCount: number;
  progress: SharedValue<number>;
  /** Currency of the coin in the empty wallet's picture. Without it the small card is shown. */
  coin?: string;
  isHeld: boolean;
  onPrimary: () => void;
  onSkip?: () => void;
  onReceive?: () => void;
};

/** One step: its benefit, the user's progress, and its buttons. */
export function StepCard({ coin, ...step }: StepCardProps) {
  return coin === undefined ? <SmallCard {...step} /> : <FirstPage coin={coin} {...step} />;
}

/** Fills the home of an empty wallet. */
function FirstPage({ kind, stepIndex, stepCount, coin, isHeld, onPrimary, onSkip, onReceive }: StepCardProps) {
  const tw = useTailwind();
  const label = strings('wallet.home_onboarding_steps.progress', { step: stepIndex + 1, count: stepCount });
  return (
    <View>
      <FirstCoin symbol={coin ?? ''} textsBelow={128} restBelow={172} />
      <View style={tw('pt-8')}>
        <ProgressRuler
          progress={walletHomeOnboardingProgressRatioForStep(stepIndex, stepCount)}
          fields={walletHomeOnboardingProgressDenominator(stepCount)}
          ticksPerField={12}
          accessibilityLabel={strings('wallet.home_onboarding_steps.label')}
          accessibilityValueText={label}
        />
      </View>
      <Text
        variant={TextVariant.BodySm}
        color={TextColor.TextAlternative}
        twClassName="pt-2"
        testID={ids.PROGRESS_LABEL}
      >
        {label}
      </Text>
      <Text variant={TextVariant.HeadingLg} accessibilityRole="header" twClassName="pt-4">
        {walletHomeOnboardingTitleForStep(kind)}
      </Text>
      <Text color={TextColor.TextAlternative} twClassName="pb-6 pt-2">
        {walletHomeOnboardingSubtitleForStep(kind)}
      </Text>
      <View style={tw('gap-3')}>
        <Button size={ButtonSize.Lg} isFullWidth isDisabled={isHeld} onPress={onPrimary} testID={ids.PRIMARY_BUTTON}>
          {walletHomeOnboardingPrimaryLabelForStep(kind)}
        </Button>
        {onReceive ? (
          <Button
            size={ButtonSize.Lg}
            variant={ButtonVariant.Secondary}
            isFullWidth
            onPress={onReceive}
            testID={ids.RECEIVE_BUTTON}
          >
            {strings('homepage.actions.receive')}
          </Button>
        ) : null}
        {onSkip ? (
          <Button
            size={ButtonSize.Lg}
            variant={ButtonVariant.Tertiary}
            isFullWidth
            isDisabled={isHeld}
            onPress={onSkip}
            testID={ids.SKIP_BUTTON}
          >
            {strings('wallet.home_onboarding_steps.skip')}
          </Button>
        ) : null}
      </View>
    </View>
  );
}

/** Shown below the tokens of a wallet that is not empty. */
function SmallCard({ kind, stepIndex, stepCount, progress, isHeld, onPrimary, onSkip }: StepCardProps) {
  const tw = useTailwind();
  const instant = useReducedMotion();
  const ratio = walletHomeOnboardingProgressRatioForStep(stepIndex, stepCount);
  useEffect(() => animateWalletHomeOnboardingProgressRatio(progress, ratio, { instant }), [progress, ratio, instant]);
  const label = strings('wallet.home_onboarding_steps.progress', { step: stepIndex + 1, count: stepCount });
  return (
    <View style={tw('gap-4 rounded-2xl bg-section p-4')}>
      <View style={tw('flex-row items-center gap-3')}>
        <View style={tw('h-10 w-10 items-center justify-center rounded-full bg-primary-muted')}>
          <Icon name={GLYPHS[kind]} color="primary-default" />
        </View>
        <View style={tw('flex-1 gap-2')}>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} testID={ids.PROGRESS_LABEL}>
            {label}
          </Text>
          <ProgressRuler
            size="sm"
            progress={ratio}
            drivenBy={progress}
            fields={walletHomeOnboardingProgressDenominator(stepCount)}
            ticksPerField={12}
            accessibilityLabel={strings('wallet.home_onboarding_steps.label')}
            accessibilityValueText={label}
          />
        </View>
      </View>
      <View style={tw('gap-1')}>
        <Text variant={TextVariant.HeadingSm} accessibilityRole="header">
          {walletHomeOnboardingTitleForStep(kind)}
        </Text>
        <Text color={TextColor.TextAlternative}>{walletHomeOnboardingSubtitleForStep(kind)}</Text>
      </View>
      <ButtonRow>
        {onSkip ? (
          <Button
            variant={ButtonVariant.Secondary}
            isFullWidth
            isDisabled={isHeld}
            onPress={onSkip}
            testID={ids.SKIP_BUTTON}
          >
            {strings('wallet.home_onboarding_steps.skip')}
          </Button>
        ) : null}
        <Button isFullWidth isDisabled={isHeld} onPress={onPrimary} testID={ids.PRIMARY_BUTTON}>
          {walletHomeOnboardingPrimaryLabelForStep(kind)}
        </Button>
      </ButtonRow>
    </View>
  );
}
