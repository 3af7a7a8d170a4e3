import { View, type ViewProps } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { Icon } from '../Icon/Icon';
import { IconColor, type IconName, IconSize } from '../Icon/types';

export type BadgeIconProps = ViewProps & { iconName: IconName; twClassName?: string };

/** An icon for the corner of a picture, such as the tick of the selected account. */
export function BadgeIcon({ iconName, twClassName, style, ...props }: BadgeIconProps) {
  const tw = useTailwind();
  return (
    <View
      {...props}
      style={[
        tw(
          'h-5 w-5 items-center justify-center rounded-md border-2 border-background-default bg-primary-default',
          twClassName,
        ),
        style,
      ]}
    >
      <Icon name={iconName} size={IconSize.Xs} color={IconColor.PrimaryInverse} />
    </View>
  );
}
