import { TextVariant as DrawnVariant, FontWeight } from '@nembra/design-system';
import { TextColor, TextVariant } from './types';

export const DEFAULT_TEXT_VARIANT = TextVariant.BodyMD;
export const DEFAULT_TEXT_COLOR = TextColor.Default;

export const LOOK_BY_TEXTVARIANT: Record<TextVariant, { variant: DrawnVariant; fontWeight: FontWeight }> = {
  sDisplayLG: { variant: DrawnVariant.DisplayLg, fontWeight: FontWeight.Bold },
  sDisplayMD: { variant: DrawnVariant.DisplayMd, fontWeight: FontWeight.Bold },
  sHeadingLG: { variant: DrawnVariant.HeadingLg, fontWeight: FontWeight.Bold },
  sHeadingMD: { variant: DrawnVariant.HeadingMd, fontWeight: FontWeight.Bold },
  sHeadingSM: { variant: DrawnVariant.HeadingSm, fontWeight: FontWeight.Bold },
  sBodyLGMedium: { variant: DrawnVariant.BodyLg, fontWeight: FontWeight.Medium },
  sBodyMD: { variant: DrawnVariant.BodyMd, fontWeight: FontWeight.Regular },
  sBodyMDMedium: { variant: DrawnVariant.BodyMd, fontWeight: FontWeight.Medium },
  sBodyMDBold: { variant: DrawnVariant.BodyMd, fontWeight: FontWeight.Bold },
  sBodySM: { variant: DrawnVariant.BodySm, fontWeight: FontWeight.Regular },
  sBodySMMedium: { variant: DrawnVariant.BodySm, fontWeight: FontWeight.Medium },
  sBodySMBold: { variant: DrawnVariant.BodySm, fontWeight: FontWeight.Bold },
  sBodyXS: { variant: DrawnVariant.BodyXs, fontWeight: FontWeight.Regular },
  sBodyXSMedium: { variant: DrawnVariant.BodyXs, fontWeight: FontWeight.Medium },
};

/** Each value is the key of its colour in the theme's colours. */
export const COLOR_BY_TEXTCOLOR: Record<TextColor, string> = {
  Default: 'text-default',
  Inverse: 'primary-inverse',
  Alternative: 'text-alternative',
  Muted: 'text-muted',
  Primary: 'primary-default',
  PrimaryAlternative: 'primary-alternative',
  Success: 'success-default',
  Error: 'error-default',
  ErrorAlternative: 'error-alternative',
  Warning: 'warning-default',
  Info: 'info-default',
};
