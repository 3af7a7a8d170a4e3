import { ActionListItem, type ActionListItemProps } from '@nembra/design-system';

export const ACTIONLISTITEM_TESTID = 'actionlistitem';

/** One thing to do in a list of them. */
export function ListItemAction({ testID = ACTIONLISTITEM_TESTID, ...props }: ActionListItemProps) {
  return <ActionListItem {...props} testID={testID} />;
}
