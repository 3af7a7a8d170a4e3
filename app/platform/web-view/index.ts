import { createElement } from 'react';
import * as ReactNative from 'react-native';
import { WebView, type WebViewMessageEvent } from 'react-native-webview';
import { SCROLL_REPORT_SCRIPT, WEBVIEW_SCROLL_END_EVENT } from './scrollReport';
import type { WebViews } from './types';

export type { PageViewProps, WebViews } from './types';

// React Native's requests and the web views share the phone's one cookie jar. Its types do not name this export.
const { Networking } = ReactNative as unknown as { Networking: { clearCookies(done: () => void): void } };

export const webViews: WebViews = {
  clearCookies: () => new Promise((resolve) => Networking.clearCookies(() => resolve())),
  PageView: ({ url, onError, onUrlChange, onEndChange }) =>
    createElement(WebView, {
      source: { uri: url },
      startInLoadingState: true,
      setSupportMultipleWindows: false,
      // What is not on this list would be handed to another app without a question.
      originWhitelist: ['*'],
      onShouldStartLoadWithRequest: (request) => /^https?:/i.test(request.url),
      onNavigationStateChange: (page) => onUrlChange?.(page.url),
      onError,
      onRenderProcessGone: onError,
      ...(onEndChange && {
        injectedJavaScript: SCROLL_REPORT_SCRIPT,
        onMessage: ({ nativeEvent }: WebViewMessageEvent) => onEndChange(nativeEvent.data === WEBVIEW_SCROLL_END_EVENT),
        // A server's short error page would count as read to its end.
        onHttpError: onError,
      }),
    }),
};
