/*
 * Defines the network picker's props; only the name and press handler are required.
 */
import type { ImageSourcePropType, StyleProp, ViewStyle } from 'react-native';

export type PickerNetworkProps = {
  /** The network's name. */
  label: string;
  imageSource?: ImageSourcePropType;
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};
