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
  /** Half as high as the picture on which it lies, whatever `size` says. */
  isScaled?: boolean;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

/** The network on which a thing lives. */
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

/** The box of a badge inside its holder, and the factor by which a picture of `size` points fills it. */
export function getScaledStyles(size: number, containerSize?: { height: number }) {
  return {
    minHeight: Number(AvatarSize.Xs) / 2,
    maxHeight: Number(AvatarSize.Xl) / 2,
    height: '50%',
    scaleRatio: containerSize ? containerSize.height / size : 1,
    borderWidth: size / 16,
  } as const;
}
