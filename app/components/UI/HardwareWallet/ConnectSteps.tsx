import { Icon, Text, TextColor, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';

export type ConnectStepsProps<Step extends string> = {
  steps: readonly Step[];
  /** Why the last attempt failed. */
  error: string | undefined;
};

/** Instructions to follow before the wallet searches for the device. */
export function ConnectSteps<Step extends Parameters<typeof strings>[0]>({ steps, error }: ConnectStepsProps<Step>) {
  const tw = useTailwind();
  return (
    <>
      {steps.map((step, place) => (
        <View key={step} style={tw('mb-4 flex-row gap-4')}>
          <Text color={TextColor.TextAlternative}>{place + 1}</Text>
          <Text twClassName="flex-1">{strings(step)}</Text>
        </View>
      ))}
      {error ? (
        <View style={tw('mb-4 flex-row gap-3')} accessibilityRole="alert">
          <Icon name="Danger" color="error-default" />
          <Text twClassName="flex-1">{error}</Text>
        </View>
      ) : null}
    </>
  );
}
