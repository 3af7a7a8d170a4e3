import { formatActivityListDateHeader } from '../formatDates';
import { ListItem } from '../row/ListItem';
import { ActivityListSelectorsIDs } from '../testIds';

export function ActivityListDateHeader({ label, timestamp = 0 }: { label?: string; timestamp?: number }) {
  return (
    <ListItem testID={ActivityListSelectorsIDs.DATE_HEADER}>
      <ListItem.Date accessibilityRole="header">{label ?? formatActivityListDateHeader(timestamp)}</ListItem.Date>
    </ListItem>
  );
}
