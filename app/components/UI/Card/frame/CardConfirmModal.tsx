import { type BottomSheetRef, Button, Icon, type IconName, IconSize, Text, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { goBackIfFocused, useParams } from '~/util/navigation/navUtils';

/** After a reload of the page the callbacks are missing, and the sheet only closes. */
export type CardConfirmModalParams = {
  title: string;
  description: string;
  icon: IconName;
  confirmAction: { label: string; onPress?: () => void };
  onClose?: () => void;
};

/** Shows a message that the user has to acknowledge. One of its two callbacks runs, however it is closed. */
export function CardConfirmModal() {
  const navigation = useNavigation();
  const { title, description, icon, confirmAction, onClose } = useParams<CardConfirmModalParams>();
  const sheet = useRef<BottomSheetRef>(null);
  const isConfirmed = useRef(false);
  const leave = () => {
    goBackIfFocused(navigation);
    (isConfirmed.current ? confirmAction.onPress : onClose)?.();
  };
  const confirm = () => {
    isConfirmed.current = true;
    sheet.current?.onCloseBottomSheet();
  };
  return (
    <TitledSheet
      ref={sheet}
      title={title}
      goBack={leave}
      footer={
        <Button isFullWidth onPress={confirm}>
          {confirmAction.label}
        </Button>
      }
    >
      <Icon name={icon} size={IconSize.Xl} />
      <Text color={TextColor.TextAlternative}>{description}</Text>
    </TitledSheet>
  );
}
