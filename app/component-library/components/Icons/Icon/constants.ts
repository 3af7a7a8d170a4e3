import { IconColor, IconSize } from './types';

export const DEFAULT_ICON_SIZE = IconSize.Md;
export const DEFAULT_ICON_COLOR = IconColor.Default;

/** Each value is the key of its colour in the theme's colours. */
export const COLOR_BY_ICONCOLOR: Record<IconColor, string> = {
  Default: 'icon-default',
  Inverse: 'primary-inverse',
  Alternative: 'icon-alternative',
  Muted: 'icon-muted',
  Primary: 'primary-default',
  Success: 'success-default',
  Error: 'error-default',
  Warning: 'warning-default',
  Info: 'info-default',
};
