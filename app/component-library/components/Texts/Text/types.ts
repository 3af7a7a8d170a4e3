import type { TextProps as NativeTextProps, StyleProp, TextStyle } from 'react-native';

/** Keys of the typography scale. */
export const TextVariant = {
  DisplayLG: 'sDisplayLG',
  DisplayMD: 'sDisplayMD',
  HeadingLG: 'sHeadingLG',
  HeadingMD: 'sHeadingMD',
  HeadingSM: 'sHeadingSM',
  BodyLGMedium: 'sBodyLGMedium',
  BodyMD: 'sBodyMD',
  BodyMDMedium: 'sBodyMDMedium',
  BodyMDBold: 'sBodyMDBold',
  BodySM: 'sBodySM',
  BodySMMedium: 'sBodySMMedium',
  BodySMBold: 'sBodySMBold',
  BodyXS: 'sBodyXS',
  BodyXSMedium: 'sBodyXSMedium',
} as const;
export type TextVariant = (typeof TextVariant)[keyof typeof TextVariant];

export const TextColor = {
  Default: 'Default',
  Inverse: 'Inverse',
  Alternative: 'Alternative',
  Muted: 'Muted',
  Primary: 'Primary',
  PrimaryAlternative: 'PrimaryAlternative',
  Success: 'Success',
  Error: 'Error',
  ErrorAlternative: 'ErrorAlternative',
  Warning: 'Warning',
  Info: 'Info',
} as const;
export type TextColor = (typeof TextColor)[keyof typeof TextColor];

export type TextProps = Omit<NativeTextProps, 'style'> & {
  variant?: TextVariant;
  /** A semantic colour or any colour value. */
  color?: TextColor | (string & {});
  style?: StyleProp<TextStyle>;
};
