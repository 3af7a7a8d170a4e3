/*
 * Wraps the design system's action row to give it a default test ID.
 */
import { ActionListItem, type ActionListItemProps } from '@nembra/design-system';

export const ACTIONLISTITEM_TESTID = 'actionlistitem';

export function ListItemAction({ testID = ACTIONLISTITEM_TESTID, ...props }: ActionListItemProps) {
  return <ActionListItem {...props} testID={testID} />;
}
