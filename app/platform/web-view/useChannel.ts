import { useEffect, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import type { WebViewHandle, WebViewProps, WebViewSource } from './types';

/** What a channel needs from its component. */
export type ChannelHost = { getProps(): WebViewProps; setHidden(isHidden: boolean): void };

type Channel = { handle: WebViewHandle; open(source: WebViewSource): boolean };

/** Keeps one channel while a web view is mounted, and returns the last source that the channel has accepted. */
export function useChannel<Made extends Channel>(props: WebViewProps, createChannel: (host: ChannelHost) => Made) {
  const latest = useRef(props);
  useLayoutEffect(() => {
    latest.current = props;
  });
  const [isHidden, setHidden] = useState(false);
  const [channel] = useState(() => createChannel({ getProps: () => latest.current, setHidden }));
  useImperativeHandle(props.ref, () => channel.handle, [channel]);

  const [source, setSource] = useState<WebViewSource>();
  const isText = 'html' in props.source;
  const content = 'html' in props.source ? props.source.html : props.source.url;
  const attempt = 'html' in props.source ? undefined : props.source.attempt;
  useEffect(() => {
    const next = isText ? { html: content } : { url: content, attempt };
    if (channel.open(next)) setSource(next);
  }, [channel, isText, content, attempt]);

  return { channel, source, isHidden };
}
