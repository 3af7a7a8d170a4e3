/**
 * Gathers the test ids of the browser's elements in constant objects, so that an id is spelled in
 * one place and referred to by key. One entry is a pattern instead of a string: it has to match
 * the ids that `TabThumbnail` builds from the tab id, such as `browser-tab-7`, and its digits keep
 * it from matching `browser-tab-close-button`.
 */
export const BrowserViewSelectorsIDs = {
  BROWSER_WEBVIEW_ID: 'browser-webview',
  TABS_COMPONENT: 'tabs-component',
  AVATAR_IMAGE: 'network-avatar-image',
  URL_INPUT: 'url-input',
  BROWSER_SCREEN_ID: 'browser-screen',
  TABS_NUMBER: 'show-tabs-number',
  BACK_BUTTON: 'back-arrow-button',
  FORWARD_BUTTON: 'go-forward-button',
  RELOAD_BUTTON: 'browser-reload-button',
  BOOKMARK_BUTTON: 'browser-bookmark-button',
  NEW_TAB_BUTTON: 'browser-new-tab-button',
  TABS_BUTTON: 'browser-tabs-button',
  BROWSER_CLOSE_BUTTON: 'browser-tab-close-button',
  ADD_NEW_TAB: 'tabs_add',
  TABS_BACK_BUTTON: 'tabs_back_button',
  TABS_OPENED_TITLE: 'tabs_opened_title',
  TABS_ITEM_REGEX: /^browser-tab-\d+$/,
  NO_TABS_MESSAGE: 'no-tabs-message',
  CLOSE_ALL_TABS: 'tabs_close_all',
  DONE_BUTTON: 'tabs_done',
} as const;

/**
 * `URL_INPUT` also exists in `BrowserViewSelectorsIDs` with a different value; `UrlInput` uses the
 * one from this group.
 */
export const BrowserURLBarSelectorsIDs = {
  URL_INPUT: 'browser-modal-url-input',
  URL_DISPLAY_TEXT: 'browser-url-display-text',
  CANCEL_BUTTON_ON_BROWSER_ID: 'cancel-url-button',
  URL_CLEAR_ICON: 'url-clear-icon',
} as const;

export const AccountOverviewSelectorsIDs = { ACCOUNT_BUTTON: 'navbar-account-button' } as const;

export const AddBookmarkViewSelectorsIDs = {
  CANCEL_BUTTON: 'add-bookmark-cancel-button',
  CONFIRM_BUTTON: 'add-bookmark-confirm-button',
  CONTAINER: 'add-bookmark-screen',
  BOOKMARK_TITLE: 'add-bookmark-title',
  URL_TEXT: 'add-bookmark-url',
} as const;

/**
 * Gives each key its own id: `a` becomes `delete-favorite-a`.
 */
export const deleteFavoriteTestId = (key: string) => `delete-favorite-${key}`;

export const WebviewErrorSelectorsIDs = {
  TITLE: 'error-page-title',
  MESSAGE: 'error-page-message',
  RETURN_BUTTON: 'error-page-return-button',
} as const;

export const PhishingModalSelectorsIDs = {
  DETECTION_TITLE: 'ethereum-detection-title',
  BACK_TO_SAFETY_BUTTON: 'phishing-back-to-safety-button',
} as const;
