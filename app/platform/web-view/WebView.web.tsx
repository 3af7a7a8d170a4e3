import { withPageBridge } from '@nembra/page-bridge';
import { useLayoutEffect, useMemo } from 'react';
import { View } from 'react-native';
import { FrameChannel } from './FrameChannel';
import type { WebViewProps } from './types';
import { useChannel } from './useChannel';

const FILLING = { flex: 1, width: '100%', minHeight: 0, border: 0 };

export function WebView(props: WebViewProps) {
  const { channel, source, isHidden } = useChannel(props, (host) => new FrameChannel(host));
  useLayoutEffect(() => channel.listen(), [channel]);
  const isText = source !== undefined && 'html' in source;

  // Neither kind of frame may open windows or navigate the wallet's own page. Each text gets its own frame, so that
  // messages of the previous page cannot be mistaken for its own. URLs share one frame.
  const frame = useMemo(() => {
    if (!source) return undefined;
    const content =
      'html' in source
        ? { sandbox: 'allow-scripts', srcDoc: withPageBridge(source.html) }
        : { sandbox: 'allow-scripts allow-same-origin allow-forms allow-modals', src: source.url };
    return { key: 'html' in source ? crypto.randomUUID() : 'addresses', content };
  }, [source]);

  return (
    <View testID={props.testID} style={[{ flex: 1 }, props.style, isHidden && { display: 'none' }]}>
      {frame && !(isText && isHidden) ? (
        <iframe
          key={frame.key}
          {...frame.content}
          ref={(element) => {
            channel.frame = element;
          }}
          title={frame.content.src ?? ''}
          allow={props.usesCamera ? 'camera' : undefined}
          onLoad={() => channel.onFrameLoad()}
          // Pages that set no background expect a white one, as in a browser.
          style={{ ...FILLING, backgroundColor: props.backgroundColor ?? (isText ? undefined : 'white') }}
        />
      ) : null}
    </View>
  );
}
