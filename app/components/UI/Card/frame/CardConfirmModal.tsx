import { type BottomSheetRef, Button, Icon, type IconName, IconSize, Text, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { goBackIfFocused, useParams } from '~/util/navigation/navUtils';

/** Its callbacks are gone after a reload of the page: it then only closes. */
export type CardConfirmModalParams = {
  title: string;
  description: string;
  icon: IconName;
  confirmAction: { label: string; onPress?: () => void };
  onClose?: () => void;
};

/** Tells something that has to be acknowledged. However it ends, one of its two callbacks runs. */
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
