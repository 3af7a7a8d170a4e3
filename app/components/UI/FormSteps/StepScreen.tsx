/*
 * Lays out one step of a form and keeps no state of its own. The progress, title, description and
 * children form the body of a Screen, while the error, the main button and the extra footer go
 * into its footer, so an error appears directly above the button. The caller supplies the texts
 * and flags and receives the press; onBack and testID pass straight through to Screen.
 */
import {
  Button,
  HelpText,
  ProgressRuler,
  Screen,
  type ScreenProps,
  Text,
  TextColor,
  TitleStandard,
  useTailwind,
} from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';

/**
 * The ruler is filled to step / steps, so steps must be above 0: step 2 of 4 gives 0.5, and the
 * last step fills it.
 */
export type StepScreenProps = Pick<ScreenProps, 'onBack' | 'testID'> & {
  /** Name of the service or the process. */
  barTitle: string;
  /** The current step and the number of steps. */
  progress?: { step: number; steps: number };
  /**
   * Also serves as the accessibility label of the progress ruler.
   */
  title: string;
  description?: string;
  children?: ReactNode;
  /**
   * Shown only when truthy, so an empty string hides the message just as undefined does.
   */
  error?: string;
  /**
   * Without an action there is no main button, but the error and the extra footer still appear.
   */
  action?: { label: string; onPress(): void; isDisabled?: boolean; isLoading?: boolean; testID?: string };
  /** Shown below the main button. */
  footer?: ReactNode;
};

/** One step of a form: a question, the progress, and a button to continue. */
export function StepScreen({
  barTitle,
  progress,
  title,
  description,
  children,
  error,
  action,
  footer,
  ...screen
}: StepScreenProps) {
  const tw = useTailwind();
  return (
    <Screen
      {...screen}
      title={barTitle}
      footer={
        <>
          {error ? (
            <HelpText severity="danger" showIcon>
              {error}
            </HelpText>
          ) : null}
          {action ? (
            <Button
              size="lg"
              isFullWidth
              testID={action.testID}
              isDisabled={action.isDisabled}
              isLoading={action.isLoading}
              onPress={action.onPress}
            >
              {action.label}
            </Button>
          ) : null}
          {footer}
        </>
      }
    >
      <View style={tw('gap-6')}>
        {progress ? (
          <ProgressRuler
            size="sm"
            fields={progress.steps}
            progress={progress.step / progress.steps}
            accessibilityLabel={title}
            accessibilityValueText={strings('deposit.step', progress)}
          />
        ) : null}
        <View style={tw('gap-2')}>
          <TitleStandard title={title} />
          {description ? <Text color={TextColor.TextAlternative}>{description}</Text> : null}
        </View>
        {children}
      </View>
    </Screen>
  );
}
