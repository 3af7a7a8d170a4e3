/*
 * Plays a muted video in a loop and reports through callbacks when it is ready or has failed.
 */
import { useVideoPlayer, VideoView } from 'expo-video';
import { useEffect, useRef } from 'react';
import type { VideoProps } from './types';

export type { VideoProps } from './types';

export function Video({ url, onReady, onError, accessibilityLabel, style }: VideoProps) {
  const player = useVideoPlayer(url, (made) => {
    made.loop = true;
    made.muted = true;
    made.play();
  });
  // Holds the callbacks of the latest render, so the effect can call them without subscribing
  // again whenever a parent passes new functions.
  const tell = useRef({ onReady, onError });
  tell.current = { onReady, onError };
  useEffect(() => {
    const hear = (status: string) => {
      if (status === 'readyToPlay') tell.current.onReady();
      if (status === 'error') tell.current.onError();
    };
    // The player may have reached its status before this effect runs, and no event would follow
    // for that.
    hear(player.status);
    const subscription = player.addListener('statusChange', ({ status }) => hear(status));
    return () => subscription.remove();
  }, [player]);
  return <VideoView player={player} contentFit="contain" accessibilityLabel={accessibilityLabel} style={style} />;
}
