import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import type { ButtonIconSizes } from '../../Buttons/ButtonIcon/types';
import type { IconColor, IconName, IconSize } from '../../Icons/Icon/types';
import type { TextColor, TextVariant } from '../../Texts/Text/types';

export const KeyValueRowFieldIconSides = { LEFT: 'LEFT', RIGHT: 'RIGHT', BOTH: 'BOTH' } as const;
export type KeyValueRowFieldIconSides = (typeof KeyValueRowFieldIconSides)[keyof typeof KeyValueRowFieldIconSides];

export const KeyValueRowSectionAlignments = { LEFT: 'flex-start', RIGHT: 'flex-end' } as const;
export type KeyValueRowSectionAlignments =
  (typeof KeyValueRowSectionAlignments)[keyof typeof KeyValueRowSectionAlignments];

export type KeyValueRowLabel = { text: string; variant?: TextVariant; color?: TextColor };

export type KeyValueRowField = {
  /** A text with its style, or any element. */
  label: KeyValueRowLabel | ReactNode;
  icon?: { name: IconName; size?: IconSize; color?: IconColor; side?: KeyValueRowFieldIconSides };
  tooltip?: { title: string; content: ReactNode; size?: ButtonIconSizes; onPress?: () => void };
};

export type KeyValueRowProps = {
  field: KeyValueRowField;
  value: KeyValueRowField;
  style?: StyleProp<ViewStyle>;
};
