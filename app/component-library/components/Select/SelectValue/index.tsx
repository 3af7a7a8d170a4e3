import { useOneLine } from '@nembra/design-system';
import { View } from 'react-native';
import { Avatar, type AvatarProps } from '../../Avatars/Avatar';
import { Text, TextColor, TextVariant } from '../../Texts/Text';

type SelectValueProps = { iconProps?: AvatarProps; label: string; description?: string };

/** A selected value with its icon, name and description. */
export function SelectValue({ iconProps, label, description }: SelectValueProps) {
  const numberOfLines = useOneLine();
  return (
    <View style={{ flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12 }}>
      {iconProps ? <Avatar {...iconProps} /> : null}
      <View style={{ flexShrink: 1 }}>
        <Text numberOfLines={numberOfLines}>{label}</Text>
        {description ? (
          <Text variant={TextVariant.BodySM} color={TextColor.Alternative} numberOfLines={numberOfLines}>
            {description}
          </Text>
        ) : null}
      </View>
    </View>
  );
}
