import { type BottomSheetRef, Button, type ButtonVariant, Text, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';

type RampsInfoSheetProps = {
  testIDs: { MODAL: string; CLOSE_BUTTON: string };
  title: string;
  description: string;
  /** Each action closes the sheet before it runs. */
  actions: readonly { label: string; variant?: ButtonVariant; onPress?(): void }[];
};

export function RampsInfoSheet({ testIDs, title, description, actions }: RampsInfoSheetProps) {
  const { goBack } = useNavigation();
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet
      ref={sheet}
      testID={testIDs.MODAL}
      closeButtonProps={{ testID: testIDs.CLOSE_BUTTON }}
      title={title}
      goBack={goBack}
      footer={actions.map(({ label, variant, onPress }) => (
        <Button key={label} isFullWidth variant={variant} onPress={() => sheet.current?.onCloseBottomSheet(onPress)}>
          {label}
        </Button>
      ))}
    >
      <Text color={TextColor.TextAlternative}>{description}</Text>
    </TitledSheet>
  );
}
