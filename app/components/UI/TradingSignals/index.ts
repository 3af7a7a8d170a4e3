export { areTradingSignalsChannelsDisabled, areTradingSignalsChannelsEnabled } from './channels';
export { hasRealAvatar } from './hasRealAvatar';
export { SocialAINotificationPreferencesContent, ThresholdChoiceList } from './SocialAINotificationPreferencesContent';
export { TraderAvatar, type TraderAvatarProps } from './TraderAvatar';
export { DEFAULT_TX_AMOUNT_LIMIT, formatThreshold, TX_AMOUNT_THRESHOLDS } from './thresholds';
export { useFollowedTraders } from './useFollowedTraders';
export { useNotificationPreferences } from './useNotificationPreferences';
