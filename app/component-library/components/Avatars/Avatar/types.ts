import type { ImageSourcePropType, StyleProp, ViewStyle } from 'react-native';
import type { IconName } from '../../Icons/Icon/types';

/** Width and height in points, as a string. */
export const AvatarSize = { Xs: '16', Sm: '24', Md: '32', Lg: '40', Xl: '48' } as const;
export type AvatarSize = (typeof AvatarSize)[keyof typeof AvatarSize];

export const AvatarVariant = {
  Account: 'Account',
  Favicon: 'Favicon',
  Icon: 'Icon',
  Network: 'Network',
  Token: 'Token',
} as const;
export type AvatarVariant = (typeof AvatarVariant)[keyof typeof AvatarVariant];

/** The styles of account avatars. Never change a value: the user's choice is stored with it. */
export const AvatarAccountType = { JazzIcon: 'JazzIcon', Blockies: 'Blockies', Nembricon: 'Nembricon' } as const;
export type AvatarAccountType = (typeof AvatarAccountType)[keyof typeof AvatarAccountType];

type CommonProps = { size?: AvatarSize; includesBorder?: boolean; style?: StyleProp<ViewStyle>; testID?: string };

export type AccountAvatarProps = CommonProps & { accountAddress: string; type?: AvatarAccountType };
export type FaviconAvatarProps = CommonProps & { imageSource?: ImageSourcePropType; name?: string };
export type IconAvatarProps = CommonProps & { name: IconName; iconColor?: string; backgroundColor?: string };
export type NetworkAvatarProps = CommonProps & { name?: string; imageSource?: ImageSourcePropType };
export type AssetTokenAvatarProps = CommonProps & {
  name?: string;
  imageSource?: ImageSourcePropType;
  /** Shows a smaller picture, in a circle with the picture's colours. */
  isHaloEnabled?: boolean;
  /** Set this only if the caller has checked the user's IPFS setting. Otherwise pictures on IPFS are not loaded. */
  isIpfsGatewayCheckBypassed?: boolean;
};

export type AvatarProps =
  | ({ variant: typeof AvatarVariant.Account } & AccountAvatarProps)
  | ({ variant: typeof AvatarVariant.Favicon } & FaviconAvatarProps)
  | ({ variant: typeof AvatarVariant.Icon } & IconAvatarProps)
  | ({ variant: typeof AvatarVariant.Network } & NetworkAvatarProps)
  | ({ variant: typeof AvatarVariant.Token } & AssetTokenAvatarProps);
