import { type BottomSheetRef, Button, Text, TextColor, useTailwind } from '@nembra/design-system';
import { useRef } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { useCloseScreen } from '~/util/navigation/useCloseScreen';
import { SDKSelectorsIDs as ids } from './testIds';

/** Explains why an app that tried to reconnect was disconnected. */
export function SDKFeedbackModal() {
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet ref={sheet} title={strings('sdk.feedback.title')} onClose={useCloseScreen()} testID={ids.FEEDBACK}>
      <SDKFeedback onConfirm={() => sheet.current?.onCloseBottomSheet()} />
    </TitledSheet>
  );
}

export function SDKFeedback({ onConfirm }: { onConfirm: () => void }) {
  const tw = useTailwind();
  return (
    <View style={tw('gap-6')}>
      <Text color={TextColor.TextAlternative}>{strings('sdk.feedback.description')}</Text>
      <Button isFullWidth onPress={onConfirm}>
        {strings('sdk.feedback.confirm')}
      </Button>
    </View>
  );
}
