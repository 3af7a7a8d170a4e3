import { Box, Button, ButtonRow, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectStepToSign } from '~/selectors/transactionController';
import { HardwareWalletSheetTestIds } from '../testIds';

type SheetPageProps = {
  picture?: ReactNode;
  title: string;
  description?: string;
  children?: ReactNode;
  buttons: ReactNode;
};

/** Common layout of the sheet's views: a picture, a title and a description, with the buttons below. */
export function SheetPage({ picture, title, description, children, buttons }: SheetPageProps) {
  const tw = useTailwind();
  const step = useSelector(selectStepToSign)?.batchStep;
  return (
    <>
      <ScrollView style={tw('shrink grow-0')}>
        <Box twClassName="px-6 pt-6">
          {picture}
          {step ? (
            <Text color={TextColor.TextAlternative} style={tw(picture ? 'mt-8' : '')}>
              {strings('confirm.step', step)}
            </Text>
          ) : null}
          <Text variant={TextVariant.HeadingLg} accessibilityRole="header" style={tw(picture && !step ? 'mt-8' : '')}>
            {title}
          </Text>
          {description ? (
            <Text color={TextColor.TextAlternative} style={tw('mt-2')}>
              {description}
            </Text>
          ) : null}
          {children}
        </Box>
      </ScrollView>
      <View style={tw('px-6 pt-6')}>
        <ButtonRow>{buttons}</ButtonRow>
      </View>
    </>
  );
}

export function CancelButton({ onPress }: { onPress(): void }) {
  return (
    <Button
      variant="secondary"
      size="lg"
      isFullWidth
      testID={HardwareWalletSheetTestIds.CANCEL_BUTTON}
      onPress={onPress}
    >
      {strings('controls.cancel')}
    </Button>
  );
}
