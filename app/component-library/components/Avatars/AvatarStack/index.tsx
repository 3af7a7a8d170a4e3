import { useThemeColors } from '@nembra/design-system';
import { memo } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { withPlaces } from '../../../withPlaces';
import { Text, TextColor, TextVariant } from '../../Texts/Text';
import { Avatar, type AvatarProps, AvatarSize } from '../Avatar';

export type AvatarStackProps = {
  avatarPropsList: AvatarProps[];
  size?: AvatarSize;
  maxStackedAvatars?: number;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

/** Several overlapping avatars, and the number of further ones. */
export const AvatarStack = memo(function AvatarStack({
  avatarPropsList,
  size = AvatarSize.Sm,
  maxStackedAvatars = 4,
  style,
  testID,
}: AvatarStackProps) {
  const colors = useThemeColors();
  const overlap = -Number(size) / 4;
  const moreCount = avatarPropsList.length - maxStackedAvatars;
  const ring = { borderWidth: 2, borderColor: colors['background-default'], borderRadius: Number(size) };
  return (
    <View style={[{ flexDirection: 'row', alignItems: 'center' }, style]} testID={testID}>
      {withPlaces(avatarPropsList.slice(0, maxStackedAvatars)).map(({ item: props, key, isFirst }) => (
        <View key={key} style={[ring, !isFirst && { marginLeft: overlap }]}>
          <Avatar {...props} size={size} style={[{ borderRadius: Number(size) / 2 }, props.style]} />
        </View>
      ))}
      {moreCount > 0 ? (
        <Text variant={TextVariant.BodySMMedium} color={TextColor.Alternative} style={{ marginLeft: 6 }}>
          {`+${moreCount}`}
        </Text>
      ) : null}
    </View>
  );
});
