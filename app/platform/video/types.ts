import type { ComponentType } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export type VideoProps = {
  url: string;
  /** Said once the first picture can be seen. */
  onReady(): void;
  onError(): void;
  accessibilityLabel?: string;
  style?: StyleProp<ViewStyle>;
};

/** Plays a film over and over, without sound until the user asks for it, with the controls of the platform. */
export type Video = ComponentType<VideoProps>;
