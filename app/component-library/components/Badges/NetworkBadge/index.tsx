import { BadgeNetwork } from '@nembra/design-system';
import type { ImageSourcePropType, StyleProp, ViewStyle } from 'react-native';
import { DRAWNSIZE_BY_AVATARSIZE } from '../../Avatars/Avatar/constants';
import { AvatarSize } from '../../Avatars/Avatar/types';

export const BADGENETWORK_TEST_ID = 'badgenetwork';

export type NetworkBadgeProps = {
  name?: string;
  imageSource?: ImageSourcePropType;
  size?: AvatarSize;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

/** The network on which a thing lives. */
export default function NetworkBadge({
  name = '',
  imageSource,
  size = AvatarSize.Xs,
  testID = BADGENETWORK_TEST_ID,
  style,
}: NetworkBadgeProps) {
  return (
    <BadgeNetwork name={name} src={imageSource} size={DRAWNSIZE_BY_AVATARSIZE[size]} style={style} testID={testID} />
  );
}
