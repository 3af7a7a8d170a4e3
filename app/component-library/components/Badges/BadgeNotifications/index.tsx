import { BadgeIcon } from '@nembra/design-system';
import type { StyleProp, ViewStyle } from 'react-native';
import type { IconName } from '../../Icons/Icon';

export const BADGE_NOTIFICATIONS_TEST_ID = 'badge-notifications';

type BadgeNotificationsProps = { iconName: IconName; style?: StyleProp<ViewStyle>; testID?: string };

/** An icon for the kind of a notification, shown in the corner of its picture. */
export function BadgeNotifications({ testID = BADGE_NOTIFICATIONS_TEST_ID, ...props }: BadgeNotificationsProps) {
  return <BadgeIcon {...props} testID={testID} />;
}
