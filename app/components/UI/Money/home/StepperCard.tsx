/*
 * Lays out one step from its props alone: an optional illustration, the progress text, the title
 * and body, then one or two buttons. It keeps no state, so the caller decides which step comes
 * next and what a press does.
 */
import { Button, ButtonRow, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';

type StepperCardProps = {
  /** Starts at 0. */
  step: number;
  totalSteps: number;
  illustration?: ReactNode;
  title: string;
  text: string;
  primary: { label: string; onPress: () => void };
  /**
   * Leave it out for a step without a way past it; the row then holds the primary button alone.
   */
  skip?: { label: string; onPress: () => void };
  testID?: string;
};

/** A card that shows one onboarding step at a time, with its action. */
export function StepperCard({ step, totalSteps, illustration, title, text, primary, skip, testID }: StepperCardProps) {
  const tw = useTailwind();
  // `step` counts from 0 but the text counts from 1: step 0 of 3 is written with step 1 and total
  // 3.
  const progress = strings('money.onboarding.step_of', { step: step + 1, total: totalSteps });
  return (
    <View style={tw('gap-4 overflow-hidden rounded-2xl bg-section p-5')} testID={testID}>
      {illustration}
      <View style={tw('gap-1')}>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {progress}
        </Text>
        <Text variant={TextVariant.SectionHeading} accessibilityRole="header">
          {title}
        </Text>
        <Text color={TextColor.TextAlternative}>{text}</Text>
      </View>
      <ButtonRow>
        <Button isFullWidth onPress={primary.onPress} testID={testID && `${testID}-primary`}>
          {primary.label}
        </Button>
        {skip ? (
          <Button
            isFullWidth
            variant="secondary"
            twClassName="bg-default"
            onPress={skip.onPress}
            testID={testID && `${testID}-skip`}
          >
            {skip.label}
          </Button>
        ) : null}
      </ButtonRow>
    </View>
  );
}
