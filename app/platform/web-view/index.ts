import { requireOptionalNativeModule } from 'expo';
import * as ReactNative from 'react-native';
import type { WebViews } from './types';

export {
  NO_ORIGIN,
  type WebViewError,
  type WebViewHandle,
  type WebViewMessage,
  type WebViewPage,
  type WebViewProps,
  type WebViewSource,
  type WebViews,
} from './types';
export { WebView } from './WebView';

// React Native's requests and the web views share the phone's cookies. Its types lack this export.
const { Networking } = ReactNative as unknown as { Networking: { clearCookies(done: () => void): void } };

export const webViews: WebViews = {
  showsEverySite: true,
  async clearCookies() {
    // The native module in `modules/web-storage`. Many sites store a login there instead of in a cookie.
    const storage = requireOptionalNativeModule<{ clear(): Promise<void> }>('WebStorage');
    await Promise.all([new Promise<void>((resolve) => Networking.clearCookies(() => resolve())), storage?.clear()]);
  },
};
