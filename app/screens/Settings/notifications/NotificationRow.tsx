/*
 * Draws one tappable row with an icon, a title, a status line and an arrow; where it leads is up
 * to the caller's onPress.
 */
import { Icon, IconColor, type IconName, IconSize, ListItem } from '@nembra/design-system';

/**
 * The status arrives as finished text, so the caller must work it out from the channels.
 */
type NotificationRowProps = { title: string; status: string; iconName: IconName; onPress: () => void; testID?: string };

/** Opens the notification settings of one topic, and shows its active channels. */
export function NotificationRow({ title, status, iconName, onPress, testID }: NotificationRowProps) {
  return (
    <ListItem
      startAccessory={<Icon name={iconName} size={IconSize.Lg} color={IconColor.IconAlternative} />}
      title={title}
      description={status}
      endAccessory={<Icon name="ArrowRight" color={IconColor.IconAlternative} />}
      onPress={onPress}
      testID={testID}
    />
  );
}
