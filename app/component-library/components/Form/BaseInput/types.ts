import type { StyleProp, TextInputProps, TextStyle } from 'react-native';
import type { TextVariant } from '../../Texts/Text/types';

export type BaseInputProps = Omit<TextInputProps, 'style' | 'editable'> & {
  textVariant?: TextVariant;
  isDisabled?: boolean;
  isReadonly?: boolean;
  /** Disables the styles for the focused, disabled and error state. */
  isStateStylesDisabled?: boolean;
  style?: StyleProp<TextStyle>;
};
