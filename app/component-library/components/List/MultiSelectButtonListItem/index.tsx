/*
 * Puts a selectable row and an action button side by side, as two separate press targets. The list
 * item props go to the row, and the three button props go to `RowButton`. That function decides
 * whether a button appears at all, and whether it shows a text or an icon.
 */
import { TextButton, useControlWords } from '@nembra/design-system';
import { memo } from 'react';
import { View } from 'react-native';
import { ButtonIcon, ButtonIconSizes } from '../../Buttons/ButtonIcon';
import { IconColor, IconName } from '../../Icons/Icon';
import { ListItemSelect, type ListItemSelectProps } from '../ListItemSelect';

export const ROW_TEST_ID = 'list-item-multi-select-button-row';
export const BUTTON_TEST_ID = 'button-menu-select-test-id';
export const BUTTON_TEXT_TEST_ID = 'button-text-select-test-id';

export type RowButtonProps = {
  buttonIcon?: IconName;
  showButtonIcon?: boolean;
  buttonProps?: {
    onButtonClick?: () => void;
    accessibilityLabel?: string;
    buttonTestId?: string;
    /** A text that replaces the icon. */
    textButton?: string;
  };
};

type MultiSelectButtonListItemProps = ListItemSelectProps & RowButtonProps;

/** A selectable row with a separate button beside it. */
export const MultiSelectButtonListItem = memo(function MultiSelectButtonListItem({
  buttonIcon,
  showButtonIcon,
  buttonProps,
  testID = ROW_TEST_ID,
  ...props
}: MultiSelectButtonListItemProps) {
  // The test ID marks the outer view, not the pressable row inside it.
  return (
    <View testID={testID} style={{ flexDirection: 'row', alignItems: 'center', gap: 8 }}>
      <View style={{ flex: 1 }}>
        <ListItemSelect {...props} />
      </View>
      <RowButton buttonIcon={buttonIcon} showButtonIcon={showButtonIcon} buttonProps={buttonProps} />
    </View>
  );
});

/** Place this beside the row, not in it: a screen reader cannot reach a button within a button. */
export function RowButton({ buttonIcon = IconName.MoreVertical, showButtonIcon = true, buttonProps }: RowButtonProps) {
  // The hook stands before the early returns, because React needs the same hooks in every render.
  const words = useControlWords();
  // Without a click handler nothing is drawn, even if an icon or a text is given.
  if (!buttonProps?.onButtonClick) return null;
  // A text ignores `showButtonIcon`: with `textButton: 'Edit'` and `showButtonIcon: false`, the
  // button still shows Edit. An empty text counts as none and leads on to the icon.
  if (buttonProps.textButton) {
    return (
      <TextButton onPress={buttonProps.onButtonClick} testID={buttonProps.buttonTestId ?? BUTTON_TEXT_TEST_ID}>
        {buttonProps.textButton}
      </TextButton>
    );
  }
  if (!showButtonIcon) return null;
  return (
    <ButtonIcon
      iconName={buttonIcon}
      iconColor={IconColor.Alternative}
      size={ButtonIconSizes.Md}
      onPress={buttonProps.onButtonClick}
      accessibilityLabel={buttonProps.accessibilityLabel ?? words.menu}
      testID={buttonProps.buttonTestId ?? BUTTON_TEST_ID}
    />
  );
}
