import { ActionListItem, type ActionListItemProps } from '@nembra/design-system';

export const ACTIONLISTITEM_TESTID = 'actionlistitem';

/** One item in a list of actions. */
export function ListItemAction({ testID = ACTIONLISTITEM_TESTID, ...props }: ActionListItemProps) {
  return <ActionListItem {...props} testID={testID} />;
}
