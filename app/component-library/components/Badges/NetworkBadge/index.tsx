import { useThemeColors } from '@nembra/design-system';
import { type ImageSourcePropType, type StyleProp, View, type ViewStyle } from 'react-native';
import { useComponentSize } from '../../../hooks/useComponentSize';
import { AvatarSize } from '../../Avatars/Avatar/types';
import { NetworkAvatar } from '../../Avatars/NetworkAvatar';

export const BADGENETWORK_TEST_ID = 'badgenetwork';

export type NetworkBadgeProps = {
  name?: string;
  imageSource?: ImageSourcePropType;
  size?: AvatarSize;
  /** Makes the badge half as high as its picture, whatever `size` is. */
  isScaled?: boolean;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

export function NetworkBadge({
  name,
  imageSource,
  size = AvatarSize.Md,
  isScaled = true,
  testID = BADGENETWORK_TEST_ID,
  style,
}: NetworkBadgeProps) {
  const colors = useThemeColors();
  const { size: box, onLayout } = useComponentSize();
  const { scaleRatio, borderWidth, ...heights } = getScaledStyles(Number(size), box);
  const scaledBox = { ...heights, aspectRatio: 1, alignItems: 'center', justifyContent: 'center' } as const;
  return (
    <View testID={testID} onLayout={onLayout} style={[isScaled && [scaledBox, { opacity: box ? 1 : 0 }], style]}>
      <NetworkAvatar
        name={name}
        imageSource={imageSource}
        size={size}
        style={[
          { borderWidth, borderColor: colors['background-default'] },
          isScaled && { transform: [{ scale: scaleRatio }] },
        ]}
      />
    </View>
  );
}

/** The size of a badge inside its container, and the scale factor for a picture of `size` points. */
export function getScaledStyles(size: number, containerSize?: { height: number }) {
  return {
    minHeight: Number(AvatarSize.Xs) / 2,
    maxHeight: Number(AvatarSize.Xl) / 2,
    height: '50%',
    scaleRatio: containerSize ? containerSize.height / size : 1,
    borderWidth: size / 16,
  } as const;
}
