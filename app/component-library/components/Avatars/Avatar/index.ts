export { Avatar } from './Avatar';
export {
  type AccountAvatarProps,
  type AssetTokenAvatarProps,
  AvatarAccountType,
  type AvatarProps,
  AvatarSize,
  AvatarVariant,
  type FaviconAvatarProps,
  type IconAvatarProps,
  type NetworkAvatarProps,
} from './types';
