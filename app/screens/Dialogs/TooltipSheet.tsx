import { Box, Button, Text, TextColor, TextOrChildren, TextVariant, useTailwind } from '@nembra/design-system';
import { useRef } from 'react';
import { ScrollView } from 'react-native';
import { BottomSheet, type BottomSheetRef } from '~/component-library/components/BottomSheets/BottomSheet';
import { BottomSheetHeader } from '~/component-library/components/BottomSheets/BottomSheetHeader';
import type { TooltipModalParams } from '~/component-library/hooks';
import { strings } from '~/locales/i18n';
import { useParams } from '~/util/navigation/navUtils';
import { TooltipSheetSelectorsIDs } from './testIds';

/** Explains a term or a figure of the screen below. */
export function TooltipSheet() {
  const tw = useTailwind();
  const sheet = useRef<BottomSheetRef>(null);
  const {
    title,
    tooltip,
    footerText,
    buttonText = strings('controls.got_it'),
    onButtonPress,
    dismissOnButtonPress = true,
  } = useParams<TooltipModalParams>();

  const press = () => {
    if (dismissOnButtonPress) sheet.current?.onCloseBottomSheet(onButtonPress);
    else onButtonPress?.();
  };

  return (
    <BottomSheet ref={sheet} accessibilityLabel={title} testID={TooltipSheetSelectorsIDs.CONTAINER}>
      <BottomSheetHeader onClose={() => sheet.current?.onCloseBottomSheet()}>{title}</BottomSheetHeader>
      <ScrollView contentContainerStyle={tw('gap-3 px-6')}>
        <TextOrChildren textProps={{ color: TextColor.TextAlternative }}>{tooltip}</TextOrChildren>
        {footerText ? (
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {footerText}
          </Text>
        ) : null}
      </ScrollView>
      <Box paddingHorizontal={6} paddingTop={6}>
        <Button size="lg" isFullWidth onPress={press}>
          {buttonText}
        </Button>
      </Box>
    </BottomSheet>
  );
}
