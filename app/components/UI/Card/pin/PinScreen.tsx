import {
  Button,
  HelpText,
  HelpTextSeverity,
  Screen,
  Text,
  TextColor,
  TitleStandard,
  useTailwind,
} from '@nembra/design-system';
import { View } from 'react-native';
import { CardScreenshotDeterrent } from '../signIn/CardScreenshotDeterrent';
import { SetCardPinSelectors as ids } from '../testIds';
import { PinField } from './PinField';

type PinScreenProps = {
  title: string;
  description: string;
  pin: string;
  onChange(pin: string): void;
  error: string | undefined;
  isBusy?: boolean;
  action: { label: string; onPress(): void; testID: string };
  onBack(): void;
  testID: string;
};

/** The layout for one entry of a PIN. */
export function PinScreen({
  title,
  description,
  pin,
  onChange,
  error,
  isBusy,
  action,
  onBack,
  testID,
}: PinScreenProps) {
  const tw = useTailwind();
  return (
    <Screen
      onBack={onBack}
      testID={testID}
      footer={
        <Button size="lg" isFullWidth isLoading={isBusy} onPress={action.onPress} testID={action.testID}>
          {action.label}
        </Button>
      }
    >
      <CardScreenshotDeterrent />
      <View style={tw('gap-6')}>
        <View style={tw('gap-2')}>
          <TitleStandard title={title} />
          <Text color={TextColor.TextAlternative}>{description}</Text>
        </View>
        <PinField pin={pin} onChange={onChange} label={title} hasError={error !== undefined} isDisabled={isBusy} />
        {error ? (
          <HelpText severity={HelpTextSeverity.Danger} testID={ids.INLINE_ERROR}>
            {error}
          </HelpText>
        ) : null}
      </View>
    </Screen>
  );
}
