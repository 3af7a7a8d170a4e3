import { Box, Button, ButtonRow, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { strings } from '~/locales/i18n';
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
  return (
    <>
      <ScrollView style={tw('shrink grow-0')}>
        <Box twClassName="px-6 pt-6">
          {picture}
          <Text variant={TextVariant.HeadingLg} accessibilityRole="header" style={tw(picture ? 'mt-8' : '')}>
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
