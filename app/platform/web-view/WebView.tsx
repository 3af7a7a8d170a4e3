import { View } from 'react-native';
import { WebView as NativeWebView } from 'react-native-webview';
import { crypto } from '~/platform/crypto';
import { PhoneChannel } from './PhoneChannel';
import type { WebViewProps } from './types';
import { useChannel } from './useChannel';

/** Android's word for it. */
const HOST_LOOKUP_FAILED = -2;
const FILLING = { position: 'absolute', inset: 0 } as const;

export function WebView(props: WebViewProps) {
  const { userAgent, injectedScript, onMessage, onHttpError, onError, backgroundColor, style, testID } = props;
  const { channel, source, isHidden } = useChannel(
    props,
    (host) => new PhoneChannel(host, `https://${crypto.randomUuid()}.invalid`),
  );
  const isText = source !== undefined && 'html' in source;

  return (
    <View testID={testID} style={[{ flex: 1 }, style, isHidden && { display: 'none' }]}>
      {source && !(isText && isHidden) ? (
        <NativeWebView<object>
          ref={(view) => {
            channel.view = view;
          }}
          source={
            'html' in source
              ? { html: source.html, baseUrl: `${channel.textOrigin}/` }
              : // The phone is only told of a source that has changed.
                { uri: source.url, method: (source.attempt ?? 0) % 2 ? 'GET' : undefined }
          }
          style={isText ? { backgroundColor: 'transparent' } : backgroundColor ? { backgroundColor } : undefined}
          renderLoading={backgroundColor ? () => <View style={[FILLING, { backgroundColor }]} /> : undefined}
          userAgent={userAgent}
          startInLoadingState={!isText}
          domStorageEnabled={!isText}
          setSupportMultipleWindows={false}
          // An old web view has several all the same. What would open in another opens here.
          onOpenWindow={({ nativeEvent: { targetUrl } }) => channel.openHere(targetUrl)}
          // On older phones the search for Bluetooth devices has the permission, and every page would have it, too.
          geolocationEnabled={false}
          // What is not on this list would be handed to another app without a question.
          originWhitelist={['*']}
          injectedJavaScriptBeforeContentLoaded={injectedScript}
          injectedJavaScript={injectedScript}
          onShouldStartLoadWithRequest={({ url }) => channel.mayLoad(url)}
          // On Android this comes when a page has arrived, not when it is asked for.
          onLoadStart={({ nativeEvent }) => channel.arrive(nativeEvent)}
          onLoad={({ nativeEvent }) => channel.finish(nativeEvent)}
          onMessage={onMessage ? ({ nativeEvent }) => channel.hear(nativeEvent) : undefined}
          onHttpError={({ nativeEvent: { url, statusCode } }) => onHttpError?.({ url, statusCode })}
          onError={({ nativeEvent: { url, code } }) =>
            onError?.({ code: 'failed', url, isUnknownName: code === HOST_LOOKUP_FAILED })
          }
          onRenderProcessGone={() => onError?.({ code: 'crashed' })}
          renderError={() => <View />}
        />
      ) : null}
    </View>
  );
}
