/*
 * Adds an optional checkbox to the account row, for lists with multiple selection. The checkbox is
 * a drawing without a press handler: the row beneath it takes the press, and `isSelected` drives
 * both.
 */
import { Icon, IconColor, IconSize, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { ACCOUNT_LIST_CELL_TEST_IDS } from '../testIds';
import { AccountCell, type AccountCellProps } from './AccountCell';

export type AccountListCellProps = Omit<AccountCellProps, 'startAccessory'> & {
  /** For lists that allow several accounts to be selected. */
  showCheckbox?: boolean;
};

export function AccountListCell({ showCheckbox = false, ...props }: AccountListCellProps) {
  // Must be undefined, and not an empty element, when there is no checkbox: `AccountCell` takes
  // any accessory as a sign of multiple selection and would change its role and drop its check
  // badge.
  const checkbox = showCheckbox ? <Checkbox groupId={props.accountGroup.id} isChecked={props.isSelected} /> : undefined;
  return <AccountCell {...props} startAccessory={checkbox} />;
}

/**
 * The group id is part of the test id, so that each checkbox in a list can be found separately.
 */
function Checkbox({ groupId, isChecked }: { groupId: string; isChecked: boolean }) {
  const tw = useTailwind();
  return (
    <View
      testID={`${ACCOUNT_LIST_CELL_TEST_IDS.ACCOUNT_LIST_CELL}${groupId}`}
      style={tw(
        'h-6 w-6 items-center justify-center rounded-md border-2',
        isChecked ? 'border-primary-default bg-primary-default' : 'border-default',
      )}
    >
      {isChecked ? (
        <Icon
          name="CheckBold"
          size={IconSize.Xs}
          color={IconColor.PrimaryInverse}
          testID={ACCOUNT_LIST_CELL_TEST_IDS.ACCOUNT_LIST_CELL_CHECKBOX_ICON_TEST_ID}
        />
      ) : null}
    </View>
  );
}
