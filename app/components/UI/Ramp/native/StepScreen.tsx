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

const STEPS = 4;

type StepScreenProps = Pick<ScreenProps, 'onBack' | 'testID'> & {
  /** Of the four that a first purchase takes: mail address, code, person, address. */
  step?: number;
  title: string;
  description?: string;
  children?: ReactNode;
  error?: string;
  action?: { label: string; onPress(): void; isDisabled?: boolean; isLoading?: boolean; testID?: string };
  /** Below the main button. */
  footer?: ReactNode;
};

/** A question of the native provider, how far the user has come, and the way on. */
export function StepScreen({ step, title, description, children, error, action, footer, ...screen }: StepScreenProps) {
  const tw = useTailwind();
  return (
    <Screen
      {...screen}
      title="Transak"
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
        {step ? (
          <ProgressRuler
            size="sm"
            fields={STEPS}
            progress={step / STEPS}
            accessibilityLabel={title}
            accessibilityValueText={strings('deposit.step', { step, steps: STEPS })}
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
