/*
 * Defines the names that callers use to choose a text's size, colour and font, and the props that
 * carry them. Each constant object shares its name with a union type of its values, so one import
 * serves as both.
 */
import type { TextProps as NativeTextProps } from 'react-native';
import type { FontFamily, FontStyle, FontWeight } from '../../fonts/fontFace';

/**
 * A new variant also needs a weight and a size in the tables of `textStyle.ts`, which do not
 * compile without them.
 */
export const TextVariant = {
  DisplayLg: 'display-lg',
  DisplayMd: 'display-md',
  HeadingLg: 'heading-lg',
  HeadingMd: 'heading-md',
  HeadingSm: 'heading-sm',
  BodyLg: 'body-lg',
  BodyMd: 'body-md',
  BodySm: 'body-sm',
  BodyXs: 'body-xs',
  PageHeading: 'page-heading',
  SectionHeading: 'section-heading',
  ButtonLabelMd: 'button-label-md',
  ButtonLabelLg: 'button-label-lg',
  AmountDisplayLg: 'amount-display-lg',
} as const;
export type TextVariant = (typeof TextVariant)[keyof typeof TextVariant];

/** Each value is a key of the theme's colours. */
export const TextColor = {
  TextDefault: 'text-default',
  TextAlternative: 'text-alternative',
  TextMuted: 'text-muted',
  PrimaryDefault: 'primary-default',
  PrimaryAlternative: 'primary-alternative',
  PrimaryInverse: 'primary-inverse',
  ErrorDefault: 'error-default',
  ErrorInverse: 'error-inverse',
  SuccessDefault: 'success-default',
  WarningDefault: 'warning-default',
  InfoDefault: 'info-default',
} as const;
export type TextColor = (typeof TextColor)[keyof typeof TextColor];

export type TextProps = NativeTextProps & {
  variant?: TextVariant;
  color?: TextColor;
  /** Replaces the variant's weight. */
  fontWeight?: FontWeight;
  /**
   * Only the mono family changes the choice of face.
   */
  fontFamily?: FontFamily;
  /**
   * Italic selects an italic face; with the system font the value is passed on as a style.
   */
  fontStyle?: FontStyle;
  /** Extra classes, which override the component's own. */
  twClassName?: string;
};
