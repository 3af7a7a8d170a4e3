import type { ComponentType } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export type VideoProps = {
  url: string;
  /** Called when the first frame is visible. */
  onReady(): void;
  onError(): void;
  accessibilityLabel?: string;
  style?: StyleProp<ViewStyle>;
};

/** Plays a video in a loop with the platform's controls. It is muted until the user turns on the sound. */
export type Video = ComponentType<VideoProps>;
