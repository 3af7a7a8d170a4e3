import { Skeleton } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { ListItem } from '../row/ListItem';

export function ActivityListSkeleton({ rows, testID }: { rows: number; testID: string }) {
  return (
    <ListItem testID={testID} accessible accessibilityLabel={strings('activity.loading')}>
      {Array.from({ length: rows }, (_, row) => `row-${row}`).map((key) => (
        <ListItem.Content key={key}>
          <ListItem.Icon>
            <Skeleton height={40} width={40} twClassName="rounded-full" />
          </ListItem.Icon>
          <ListItem.Body style={{ gap: 4 }}>
            <Skeleton height={20} width={96} />
            <Skeleton height={16} width={128} />
          </ListItem.Body>
          <ListItem.Amounts>
            <Skeleton height={20} width={72} />
          </ListItem.Amounts>
        </ListItem.Content>
      ))}
    </ListItem>
  );
}
