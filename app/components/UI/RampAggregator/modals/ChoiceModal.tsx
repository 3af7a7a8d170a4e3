import { type BottomSheetRef, Icon, ListItem, Text, TextColor, TextVariant } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { type ReactNode, useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { goBackIfFocused } from '~/util/navigation/navUtils';

type Choice = {
  id: string;
  title: string;
  description?: string;
  avatar?: ReactNode;
  isSelected?: boolean;
  /** Whether the row opens another list in the same sheet. */
  isOpener?: boolean;
  onPress(): void;
};

type ChoiceModalProps = {
  title: string;
  choices: readonly Choice[];
  /** A note in small text at the end. */
  disclaimer?: string;
  top?: ReactNode;
  isTall?: boolean;
  onBack?(): void;
};

/** A sheet for choosing one option. It closes before the choice takes effect. */
export function ChoiceModal({ title, choices, disclaimer, ...sheetProps }: ChoiceModalProps) {
  const navigation = useNavigation();
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet ref={sheet} title={title} goBack={() => goBackIfFocused(navigation)} {...sheetProps}>
      {choices.map(({ id, isOpener, onPress, ...row }) => (
        <ListItem
          key={id}
          variant={row.description ? 'two-lines' : 'one-line'}
          endAccessory={isOpener ? <Icon name="ArrowRight" /> : undefined}
          onPress={isOpener ? onPress : () => sheet.current?.onCloseBottomSheet(onPress)}
          {...row}
        />
      ))}
      {disclaimer ? (
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="py-4 text-center">
          {disclaimer}
        </Text>
      ) : null}
    </TitledSheet>
  );
}
