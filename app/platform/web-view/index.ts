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

// React Native's requests and the web views share the phone's one cookie jar. Its types do not name this export.
const { Networking } = ReactNative as unknown as { Networking: { clearCookies(done: () => void): void } };

export const webViews: WebViews = {
  showsEverySite: true,
  async clearCookies() {
    // Ours, in `modules/web-storage`: many sites keep a login there, and not in a cookie.
    const storage = requireOptionalNativeModule<{ clear(): Promise<void> }>('WebStorage');
    await Promise.all([new Promise<void>((resolve) => Networking.clearCookies(() => resolve())), storage?.clear()]);
  },
};
