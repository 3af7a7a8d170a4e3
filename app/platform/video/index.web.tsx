/*
 * Shows the video with the browser's own element and controls. It starts muted because browsers
 * commonly block autoplay with sound.
 */
import { View } from 'react-native';
import type { VideoProps } from './types';

export type { VideoProps } from './types';

/**
 * The surrounding view takes the caller's style and the video fills it, keeping its proportions.
 */
const FILL = { width: '100%', height: '100%', objectFit: 'contain' } as const;

export function Video({ url, onReady, onError, accessibilityLabel, style }: VideoProps) {
  return (
    <View style={style}>
      <video
        src={url}
        aria-label={accessibilityLabel}
        onLoadedData={onReady}
        onError={onError}
        style={FILL}
        autoPlay
        controls
        loop
        muted
        playsInline
      />
    </View>
  );
}
