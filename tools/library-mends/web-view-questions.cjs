const SOURCES = 'react-native-webview/android/src/main/java/com/reactnativecommunity/webview';
const report = (context, isOpen) => `${context}.emitDeviceEvent("pageQuestion", ${isOpen});\n`;

/** Writes a report before each line that opens a prompt, and after the line that follows its end. */
function describeMend({ file, context, opens, ended }) {
  const isOpen = report(context, true);
  const isEnded = report(context, false);
  return {
    file: `${SOURCES}/${file}`,
    isMended: (source) =>
      opens.every((line) => source.includes(isOpen + line)) && source.includes(`${ended}        ${isEnded}`),
    mend: (source) =>
      opens
        .reduce((mended, line) => mended.replace(line, () => `${line.match(/^ */)[0]}${isOpen}${line}`), source)
        .replace(ended, () => `${ended}        ${isEnded}`),
  };
}

/**
 * Pages let the user choose a file or take a picture, and ask for the phone's permissions. All of that covers the app,
 * which would then lock as if the user had left it. With this change, the app hears of it before.
 */
module.exports = [
  describeMend({
    file: 'RNCWebViewModuleImpl.java',
    context: 'mContext',
    opens: [
      '            activity.startActivityForResult(chooserIntent, PICKER_LEGACY);\n',
      '                activity.startActivityForResult(chooserIntent, PICKER);\n',
    ],
    ended: `        if (mFilePathCallback == null && mFilePathCallbackLegacy == null) {
            return;
        }
`,
  }),
  describeMend({
    file: 'RNCWebChromeClient.java',
    context: 'this.mWebView.getThemedReactContext()',
    opens: ['        activity.requestPermissions(\n'],
    ended: '        permissionsRequestShown = false;\n',
  }),
];
