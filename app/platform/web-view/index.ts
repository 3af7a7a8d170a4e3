import { createElement } from 'react';
import { WebView } from 'react-native-webview';
import type { WebViews } from './types';

export * from './types';

export const webViews: WebViews = {
  PageView: ({ url, onError, onUrlChange }) =>
    createElement(WebView, {
      source: { uri: url },
      startInLoadingState: true,
      setSupportMultipleWindows: false,
      // What is not on this list would be handed to another app without a question.
      originWhitelist: ['*'],
      onShouldStartLoadWithRequest: (request) => /^https?:/i.test(request.url),
      onNavigationStateChange: (page) => onUrlChange(page.url),
      onError,
      onRenderProcessGone: onError,
    }),
};
