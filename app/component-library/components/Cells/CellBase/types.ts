/*
 * Describes the content of a row, of which only the avatar and the title are required.
 */
import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import type { AvatarProps } from '../../Avatars/Avatar/types';

export type CellBaseProps = {
  avatarProps: AvatarProps;
  title: ReactNode;
  secondaryText?: string;
  tertiaryText?: string;
  tagLabel?: string;
  /** An element after the texts. */
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};
