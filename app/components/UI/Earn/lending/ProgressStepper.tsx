/*
 * Draws the steps of a deposit as numbered circles joined by a bar that fills up to the active
 * step. The whole state comes from the props: the position of activeStep in steps decides which
 * circles are ticked and how far the bar reaches, and loadingStep turns one circle into a spinner.
 * To screen readers it is a single progress bar.
 */
import {
  AvatarBase,
  AvatarBaseSize,
  Icon,
  IconColor,
  IconSize,
  Spinner,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import type { EarnLendingAction } from './steps';
import { PROGRESS_STEPPER_TEST_IDS } from './testIds';

/**
 * The steps must be distinct, since they are used as keys and looked up by value, and activeStep
 * must be one of them.
 */
type ProgressStepperProps = {
  steps: readonly EarnLendingAction[];
  activeStep: EarnLendingAction;
  loadingStep?: EarnLendingAction;
};

/**
 * Pushes the bar down by this much and pulls the row of circles up again by the same amount, so
 * that the bar runs behind the circles. Both uses have to change together.
 */
const LIFT = 17;

/** The steps of a deposit in a row, with its progress. */
export function ProgressStepper({ steps, activeStep, loadingStep }: ProgressStepperProps) {
  const tw = useTailwind();
  const active = steps.indexOf(activeStep);
  // Needs at least two steps, as a single one would divide by zero. With three steps, the second
  // being active gives 1 / 2, so 50%; the inset below is then 50 / 3, about 16.7% on each side,
  // which is half a column.
  const reached = `${(active / (steps.length - 1)) * 100}%` as const;
  // The bar runs from the centre of the first circle to the centre of the last.
  const inset = `${50 / steps.length}%` as const;
  return (
    <View
      accessible
      accessibilityRole="progressbar"
      accessibilityLabel={strings('earn_lending.step_of', { step: active + 1, count: steps.length })}
      aria-valuetext={strings(`earn_lending.step.${activeStep}`)}
      style={{ paddingTop: LIFT }}
    >
      <View style={{ marginHorizontal: inset }}>
        <View style={tw('h-0.5 bg-muted')}>
          <View style={[tw('h-0.5 bg-primary-default'), { width: reached }]} />
        </View>
      </View>
      <View style={[tw('flex-row'), { marginTop: -LIFT }]}>
        {steps.map((step, index) => (
          <View key={step} style={tw('flex-1 items-center gap-1')}>
            <StepIcon index={index} isComplete={index < active} isLoading={step === loadingStep} />
            <Text
              variant={TextVariant.BodySm}
              color={index === active ? TextColor.TextDefault : TextColor.TextAlternative}
              twClassName="text-center"
            >
              {strings(`earn_lending.step.${step}`)}
            </Text>
          </View>
        ))}
      </View>
    </View>
  );
}

type StepIconProps = { index: number; isComplete: boolean; isLoading: boolean };

/**
 * Loading is tested before completion, so a step that is both shows the spinner. A step that is
 * neither shows its number, counted from 1.
 */
function StepIcon({ index, isComplete, isLoading }: StepIconProps) {
  const { COMPLETED, LOADING, PENDING } = PROGRESS_STEPPER_TEST_IDS.STEP_ICON;
  if (isLoading) {
    return (
      <AvatarBase size={AvatarBaseSize.Sm} twClassName="bg-primary-default" testID={LOADING}>
        <Spinner color={IconColor.PrimaryInverse} spinnerIconProps={{ size: IconSize.Sm }} />
      </AvatarBase>
    );
  }
  if (isComplete) {
    return (
      <AvatarBase size={AvatarBaseSize.Sm} twClassName="bg-primary-default" testID={COMPLETED}>
        <Icon name="Check" size={IconSize.Sm} color={IconColor.PrimaryInverse} />
      </AvatarBase>
    );
  }
  return (
    <AvatarBase size={AvatarBaseSize.Sm} twClassName="bg-section" testID={PENDING}>
      <Text variant={TextVariant.BodySm}>{index + 1}</Text>
    </AvatarBase>
  );
}
