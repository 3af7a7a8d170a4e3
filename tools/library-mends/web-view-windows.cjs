const HEAD = '        view.settings.setSupportMultipleWindows(value)\n';
const CHOICE = `        val version = androidx.webkit.WebViewCompat.getCurrentWebViewPackage(view.context)?.versionName
        val isSafeWithOneWindow = (version?.substringBefore('.')?.toIntOrNull() ?: 0) >= 83
        view.settings.setSupportMultipleWindows(value || !isSafeWithOneWindow)
`;

/**
 * In web views before version 83 that allow only one window, a frame can open a window and run scripts as the page
 * around it (CVE-2020-6506). With this change, they always allow several windows.
 */
module.exports = {
  file: 'react-native-webview/android/src/main/java/com/reactnativecommunity/webview/RNCWebViewManagerImpl.kt',
  isMended: (source) => source.includes(CHOICE),
  mend: (source) => source.replace(HEAD, () => CHOICE),
};
