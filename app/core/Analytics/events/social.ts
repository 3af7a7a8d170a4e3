export const socialEvents = {
  SOCIAL_FOLLOW_TRADING_TOKEN_CTA_CLICKED: 'Social Follow Trading Token CTA Clicked',
  SOCIAL_FOLLOW_TRADING_TOKEN_SCREEN_VIEWED: 'Social Follow Trading Token Screen Viewed',
  SOCIAL_TRADER_FEED_ITEM_TRADE_CLICKED: 'Social Trader Feed Item Trade Clicked',
} as const;
