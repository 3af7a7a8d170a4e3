/*
 * Draws the square of a checkbox from its flags alone, with no press handling or accessibility
 * role. One colour, `edge`, serves as the border and, when the box is marked or read-only, also as
 * the fill. The icon appears only in a marked box.
 */
import { useThemeColors } from '@nembra/design-system';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { Icon, IconName, IconSize } from '../../Icons/Icon';

export const CHECKBOX_ICON_TESTID = 'checkbox-icon-component';
export const DEFAULT_CHECKBOX_ISCHECKED_ICONNAME = IconName.CheckBold;
export const DEFAULT_CHECKBOX_ISINDETERMINATE_ICONNAME = IconName.MinusBold;

export type CheckboxMarkProps = {
  isChecked?: boolean;
  /** True if only some of the items that it represents are selected. */
  isIndeterminate?: boolean;
  isReadOnly?: boolean;
  isDanger?: boolean;
  style?: StyleProp<ViewStyle>;
};

/** Only the box, for a row that acts as the checkbox. */
export function CheckboxMark({ isChecked, isIndeterminate, isReadOnly, isDanger, style }: CheckboxMarkProps) {
  const colors = useThemeColors();
  const isMarked = isChecked || isIndeterminate;
  // Danger comes before marked, so an unchecked danger box has a red border around the default
  // background, and a checked one is filled red.
  const role = isDanger ? 'error-default' : isMarked ? 'primary-default' : 'icon-alternative';
  // Read-only overrides the role, danger included.
  const edge = colors[isReadOnly ? 'background-muted' : role];
  // A read-only box that is not marked is a muted square without an icon. If a box is both checked
  // and indeterminate, the minus is shown.
  return (
    <View
      style={[
        {
          width: 20,
          height: 20,
          borderRadius: 4,
          borderWidth: 2,
          alignItems: 'center',
          justifyContent: 'center',
          borderColor: edge,
          backgroundColor: isMarked || isReadOnly ? edge : colors['background-default'],
        },
        style,
      ]}
    >
      {isMarked ? (
        <Icon
          name={isIndeterminate ? DEFAULT_CHECKBOX_ISINDETERMINATE_ICONNAME : DEFAULT_CHECKBOX_ISCHECKED_ICONNAME}
          size={IconSize.Xs}
          color={isReadOnly ? 'Alternative' : 'Inverse'}
          testID={CHECKBOX_ICON_TESTID}
        />
      ) : null}
    </View>
  );
}
