/** Test ids of elements that many screens have. */
export const CommonSelectorsIDs = {
  ERROR_MESSAGE: 'error-message-warning',
  BACK_ARROW_BUTTON: 'back-arrow-button',
  CONNECT_BUTTON: 'connect-button',
  CANCEL_BUTTON: 'cancel-button',
  NOTIFICATION_CONFIRM_BUTTON: 'confirm-notification-button',
  EDIT_CONTACT_BACK_BUTTON: 'edit-contact-back-button',
  CONFIRM_TXN_EDIT_BUTTON: 'confirm-txn-edit-button',
  SEND_BACK_BUTTON: 'send-back-button',
  TUZO_ICON: 'tuzo-icon',
  NAV_IOS_BACK: 'nav-ios-back',
  TUZO_SCREEN: 'tuzo-screen',
  NAVBAR_TITLE_NETWORKS_TEXT: 'navbar-title-networks',
  TRANSACTION_STATUS: 'transaction-status',
  ANDROID_PROGRESS_BAR: 'android.widget.ProgressBar',
  BANNER_CLOSE_BUTTON_ICON: 'banner-close-button-icon',
} as const;
