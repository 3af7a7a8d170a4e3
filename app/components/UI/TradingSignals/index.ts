export { areTradingSignalsChannelsDisabled, areTradingSignalsChannelsEnabled } from './channels';
export { SocialAINotificationPreferencesContent } from './SocialAINotificationPreferencesContent';
export { DEFAULT_TX_AMOUNT_LIMIT, formatThreshold, TX_AMOUNT_THRESHOLDS } from './thresholds';
export { useNotificationPreferences } from './useNotificationPreferences';
