/**
 * Replaces the head of the library's `onPermissionRequest` with a whole method that asks the user
 * first. The new text ends by opening `takePermissionRequest`, so the library's old body becomes
 * the body of that method, and runs for requests without the camera or after a yes. A stored yes
 * passes at once and a stored no is denied without a dialog. The no is stored before the dialog
 * shows, so a second request from that origin meanwhile is denied and opens no second dialog.
 */
const HEAD = '    @Override\n    public void onPermissionRequest(final PermissionRequest request) {\n';
/** The dialog shows the phone's own texts, in the phone's language. */
const QUESTION = `    /** The user's answers for this web view, by origin. One that is still awaited is no. */
    private final java.util.Map<String, Boolean> cameraAnswers = new java.util.HashMap<>();

    @Override
    public void onPermissionRequest(final PermissionRequest request) {
        final boolean isForCamera =
            java.util.Arrays.asList(request.getResources()).contains(PermissionRequest.RESOURCE_VIDEO_CAPTURE);
        final String origin = String.valueOf(request.getOrigin());
        final Boolean answer = cameraAnswers.get(origin);
        if (!isForCamera || Boolean.TRUE.equals(answer)) {
            takePermissionRequest(request);
            return;
        }
        final Activity activity = this.mWebView.getThemedReactContext().getCurrentActivity();
        // A page out of sight asks nobody.
        if (answer != null || activity == null || !this.mWebView.isShown()) {
            request.deny();
            return;
        }
        cameraAnswers.put(origin, false);
        final PackageManager phone = activity.getPackageManager();
        CharSequence camera = "";
        try {
            camera = phone.getPermissionInfo(Manifest.permission.CAMERA, 0).loadLabel(phone);
        } catch (PackageManager.NameNotFoundException error) {
            // Every phone has it.
        }
        new android.app.AlertDialog.Builder(activity)
            .setTitle(origin)
            .setMessage(camera)
            .setNegativeButton(android.R.string.cancel, (dialog, button) -> request.deny())
            .setPositiveButton(android.R.string.ok, (dialog, button) -> {
                cameraAnswers.put(origin, true);
                takePermissionRequest(request);
            })
            // A touch beside it would refuse the page for as long as it is open.
            .setCancelable(false)
            .show();
    }

    private void takePermissionRequest(final PermissionRequest request) {
`;

/**
 * Once the user has scanned a code, the app has the camera's permission, and the library passes it on to every page
 * and frame that asks. With this change, the user decides for each origin.
 */
module.exports = {
  file: 'react-native-webview/android/src/main/java/com/reactnativecommunity/webview/RNCWebChromeClient.java',
  // `HEAD` also stands inside `QUESTION`, so finding it proves nothing. Only the whole new text
  // tells mended source from unmended.
  isMended: (source) => source.includes(QUESTION),
  // A function keeps the text literal, where a string could have `$` patterns filled in. Without
  // `HEAD` the source comes back unchanged, and `mendLibraries` throws.
  mend: (source) => source.replace(HEAD, () => QUESTION),
};
