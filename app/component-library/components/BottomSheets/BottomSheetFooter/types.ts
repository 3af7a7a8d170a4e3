import type { StyleProp, ViewStyle } from 'react-native';
import type { ButtonProps } from '../../Buttons/Button/types';

export const ButtonsAlignment = { Horizontal: 'Horizontal', Vertical: 'Vertical' } as const;
export type ButtonsAlignment = (typeof ButtonsAlignment)[keyof typeof ButtonsAlignment];

export type BottomSheetFooterProps = {
  buttonPropsArray: ButtonProps[];
  buttonsAlignment?: ButtonsAlignment;
  style?: StyleProp<ViewStyle>;
};
