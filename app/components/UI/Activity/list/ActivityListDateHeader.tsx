import { MINUTE } from '~/constants/time';
import { formatActivityListDateHeader } from '../formatDates';
import { ListItem } from '../row/ListItem';
import { useNow } from '../source/useNow';
import { ActivityListSelectorsIDs } from '../testIds';

export function ActivityListDateHeader({ label, timestamp = 0 }: { label?: string; timestamp?: number }) {
  // The screen may stay open past midnight, when "Today" becomes "Yesterday".
  const now = useNow(MINUTE);
  return (
    <ListItem testID={ActivityListSelectorsIDs.DATE_HEADER}>
      <ListItem.Date accessibilityRole="header">{label ?? formatActivityListDateHeader(timestamp, now)}</ListItem.Date>
    </ListItem>
  );
}
