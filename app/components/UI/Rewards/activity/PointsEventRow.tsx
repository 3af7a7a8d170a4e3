import { AvatarIcon, ListItem, TextColor } from '@nembra/design-system';
import type { PointsEvent, SeasonActivityType } from '@nembra/rewards-controller';
import { strings } from '~/locales/i18n';
import { describeTime } from '~/util/describeTime';
import { formatPoints } from '../utils/formatUtils';
import { getIconName } from '../utils/getIconName';

type PointsEventRowProps = { event: PointsEvent; activityTypes: readonly SeasonActivityType[] };

/** Shows an event that has earned points. */
export function PointsEventRow({ event, activityTypes }: PointsEventRowProps) {
  const { type, value, bonusBips, description, timestamp } = event;
  const known = activityTypes.find((activity) => activity.type === type);
  const time = describeTime(Date.parse(timestamp));
  return (
    <ListItem
      avatar={<AvatarIcon iconName={getIconName(known?.iconName, 'Star')} />}
      title={known?.title ?? strings('rewards.activity.other')}
      description={description ? `${description} · ${time}` : time}
      value={`${value > 0 ? '+' : ''}${formatPoints(value)}`}
      valueProps={value > 0 ? { color: TextColor.SuccessDefault } : undefined}
      subvalue={bonusBips > 0 ? strings('rewards.activity.bonus', { percent: bonusBips / 100 }) : undefined}
      testID={`rewards-event-${event.id}`}
    />
  );
}
