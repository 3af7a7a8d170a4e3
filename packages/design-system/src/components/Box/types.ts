import type { ViewProps } from 'react-native';

export const BoxFlexDirection = {
  Row: 'row',
  RowReverse: 'row-reverse',
  Column: 'column',
  ColumnReverse: 'column-reverse',
} as const;
export type BoxFlexDirection = (typeof BoxFlexDirection)[keyof typeof BoxFlexDirection];

export const BoxFlexWrap = { NoWrap: 'nowrap', Wrap: 'wrap', WrapReverse: 'wrap-reverse' } as const;
export type BoxFlexWrap = (typeof BoxFlexWrap)[keyof typeof BoxFlexWrap];

export const BoxAlignItems = {
  Start: 'flex-start',
  Center: 'center',
  End: 'flex-end',
  Stretch: 'stretch',
  Baseline: 'baseline',
} as const;
export type BoxAlignItems = (typeof BoxAlignItems)[keyof typeof BoxAlignItems];

export const BoxJustifyContent = {
  Start: 'flex-start',
  Center: 'center',
  End: 'flex-end',
  Between: 'space-between',
  Around: 'space-around',
} as const;
export type BoxJustifyContent = (typeof BoxJustifyContent)[keyof typeof BoxJustifyContent];

/** Each value is a key of the theme's colours. */
export const BoxBackgroundColor = {
  BackgroundDefault: 'background-default',
  BackgroundAlternative: 'background-alternative',
  BackgroundSection: 'background-section',
  BackgroundMuted: 'background-muted',
  PrimaryMuted: 'primary-muted',
  SuccessMuted: 'success-muted',
  WarningMuted: 'warning-muted',
  ErrorMuted: 'error-muted',
  InfoMuted: 'info-muted',
} as const;
export type BoxBackgroundColor = (typeof BoxBackgroundColor)[keyof typeof BoxBackgroundColor];

export const BoxBorderColor = { BorderDefault: 'border-default', BorderMuted: 'border-muted' } as const;
export type BoxBorderColor = (typeof BoxBorderColor)[keyof typeof BoxBorderColor];

/** A distance in steps of 4 points. */
export type Steps = number;

export const SPACING_PROPS = [
  'gap',
  'margin',
  'marginHorizontal',
  'marginVertical',
  'marginTop',
  'marginRight',
  'marginBottom',
  'marginLeft',
  'padding',
  'paddingHorizontal',
  'paddingVertical',
  'paddingTop',
  'paddingRight',
  'paddingBottom',
  'paddingLeft',
] as const;

export type BoxProps = ViewProps & {
  flexDirection?: BoxFlexDirection;
  flexWrap?: BoxFlexWrap;
  alignItems?: BoxAlignItems;
  justifyContent?: BoxJustifyContent;
  backgroundColor?: BoxBackgroundColor;
  borderColor?: BoxBorderColor;
  twClassName?: string;
} & { [Prop in (typeof SPACING_PROPS)[number]]?: Steps };
