import { DeviceEventEmitter, View } from 'react-native';
import { WebView as NativeWebView } from 'react-native-webview';
import { crypto } from '~/platform/crypto';
import { notePageQuestion } from '~/platform/phone-question';
import { PhoneChannel } from './PhoneChannel';
import type { WebViewProps } from './types';
import { useChannel } from './useChannel';

/** Android's error code for an unknown host. */
const HOST_LOOKUP_FAILED = -2;
const FILLING = { position: 'absolute', inset: 0 } as const;

// Sent by the changed library, see `tools/library-mends/web-view-questions.cjs`.
DeviceEventEmitter.addListener('pageQuestion', notePageQuestion);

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
              : // The native view ignores an unchanged source, so every other attempt also sets `method`.
                { uri: source.url, method: (source.attempt ?? 0) % 2 ? 'GET' : undefined }
          }
          style={isText ? { backgroundColor: 'transparent' } : backgroundColor ? { backgroundColor } : undefined}
          renderLoading={backgroundColor ? () => <View style={[FILLING, { backgroundColor }]} /> : undefined}
          userAgent={userAgent}
          startInLoadingState={!isText}
          domStorageEnabled={!isText}
          setSupportMultipleWindows={false}
          // Old web views open new windows anyway. Open their links in this view.
          onOpenWindow={({ nativeEvent: { targetUrl } }) => channel.openHere(targetUrl)}
          // On older phones the app needs the location permission to search for Bluetooth devices, and every page would
          // share it.
          geolocationEnabled={false}
          // URLs that are not on this list would be opened in another app without asking the user.
          originWhitelist={['*']}
          injectedJavaScriptBeforeContentLoaded={injectedScript}
          injectedJavaScript={injectedScript}
          onShouldStartLoadWithRequest={({ url }) => channel.mayLoad(url)}
          // On Android this event fires when a page has arrived, not when it is requested.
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
