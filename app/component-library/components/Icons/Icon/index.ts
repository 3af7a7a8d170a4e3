export { DEFAULT_ICON_COLOR, DEFAULT_ICON_SIZE } from './constants';
export { Icon } from './Icon';
export { IconColor, IconName, type IconProps, IconSize } from './types';
