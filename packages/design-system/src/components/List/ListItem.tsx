/*
 * Combines SelectableRow, which takes the presses, the selection and the accessibility props, with
 * Content, which receives everything else.
 */
import { memo } from 'react';
import { Content, type ContentProps, ContentVariant } from '../Content/Content';
import { SelectableRow } from './SelectableRow';

export const ListItemVariant = ContentVariant;
export type ListItemVariant = ContentVariant;

export type ListItemProps = ContentProps & {
  /**
   * If omitted, it follows from whether onPress is given. A row with only onLongPress must set it
   * to true, since SelectableRow otherwise renders a plain View without press handlers.
   */
  isInteractive?: boolean;
  isDisabled?: boolean;
  /** Marks the selected row. Pass it to every row of such a list, selected or not. */
  isSelected?: boolean;
  onPress?: () => void;
  onLongPress?: () => void;
};

export const ListItem = memo(function ListItem({
  isInteractive,
  isDisabled,
  isSelected,
  onPress,
  onLongPress,
  accessibilityLabel,
  accessibilityHint,
  testID,
  ...props
}: ListItemProps) {
  return (
    <SelectableRow
      testID={testID}
      isInteractive={isInteractive ?? onPress !== undefined}
      isDisabled={isDisabled}
      isSelected={isSelected}
      accessibilityLabel={accessibilityLabel}
      accessibilityHint={accessibilityHint}
      onPress={onPress}
      onLongPress={onLongPress}
    >
      <Content {...props} />
    </SelectableRow>
  );
});
