import { useSyncExternalStore } from 'react';
import { View } from 'react-native';
import { WebView } from '~/platform/web-view';
import { drawnSandboxes } from './sandboxHost';

const HIDDEN = { position: 'absolute', width: 0, height: 0, overflow: 'hidden' } as const;

/** Holds the hidden web views of the running Moxels. Mount it once in the whole app. */
export function MoxelsExecutionWebView() {
  const sandboxes = useSyncExternalStore(drawnSandboxes.subscribe, drawnSandboxes.read);
  if (sandboxes.length === 0) return null;
  return (
    <View style={HIDDEN} aria-hidden>
      {sandboxes.map(({ key, moxelId, html, ref, onMessage, onError }) => (
        <WebView key={key} testID={moxelId} source={{ html }} ref={ref} onMessage={onMessage} onError={onError} />
      ))}
    </View>
  );
}
