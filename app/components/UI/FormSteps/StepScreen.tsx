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

export type StepScreenProps = Pick<ScreenProps, 'onBack' | 'testID'> & {
  /** Who asks, or what for. */
  barTitle: string;
  /** Which of how many. */
  progress?: { step: number; steps: number };
  title: string;
  description?: string;
  children?: ReactNode;
  error?: string;
  action?: { label: string; onPress(): void; isDisabled?: boolean; isLoading?: boolean; testID?: string };
  /** Below the main button. */
  footer?: ReactNode;
};

/** One question of several, how far the user has come, and the way on. */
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
