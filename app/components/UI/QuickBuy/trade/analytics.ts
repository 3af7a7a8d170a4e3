/** Reports depend on these values: never change them. */
export const QuickBuyEventProperties = {
  AMOUNT_SELECTION_METHOD: 'amount_selection_method',
  AMOUNT_TOKEN: 'amount_token',
  AMOUNT_USD: 'amount_usd',
  ASSET_NAME: 'asset_name',
  CAIP19: 'caip19',
  DISMISS_STAGE: 'dismiss_stage',
  EXECUTION_TIME_MS: 'execution_time_ms',
  INTERACTION_TYPE: 'interaction_type',
  LATENCY_MS: 'latency_ms',
  MARKET_CAP: 'market_cap',
  ORIGINAL_ENTRY_POINT: 'original_entry_point',
  PAY_WITH_TOKEN: 'pay_with_token',
  PRESET_VALUE: 'preset_value',
  SLIDER_PERCENT: 'slider_percent',
  PREVIOUS_PAY_WITH_TOKEN: 'previous_pay_with_token',
  PREVIOUS_RECEIVE_TOKEN: 'previous_receive_token',
  PREVIOUS_SLIPPAGE: 'previous_slippage',
  QUOTE_COUNT: 'quote_count',
  QUOTE_INDEX: 'quote_index',
  RECEIVE_TOKEN: 'receive_token',
  SLIPPAGE: 'slippage',
  SOURCE: 'source',
  STATUS: 'status',
  TRADE_TYPE: 'trade_type',
  TRADER_ADDRESS: 'trader_address',
  TX_HASH: 'tx_hash',
} as const;

export const QuickBuyEventValues = {
  AMOUNT_SELECTION_METHOD: { PRESET: 'preset', CUSTOM_INPUT: 'custom_input', SLIDER: 'slider' },
  DISMISS_STAGE: { TOKEN_DETAIL: 'token_detail', AMOUNT_SELECTION: 'amount_selection', CONFIRMATION: 'confirmation' },
  INTERACTION_TYPE: {
    QUOTE_SELECTED: 'quote_selected',
    PAY_WITH_SELECTED: 'pay_with_selected',
    RECEIVE_TOKEN_SELECTED: 'receive_token_selected',
    SLIPPAGE_CHANGED: 'slippage_changed',
  },
  STATUS: { SUCCESS: 'success', FAILED: 'failed' },
  TRADE_TYPE: { BUY: 'buy', SELL: 'sell' },
} as const;

export type QuickBuyAnalyticsContext = { source?: string; originalEntryPoint?: string; marketCap?: number };

export function buildQuickBuySharedAnalyticsProperties({
  source,
  originalEntryPoint,
  marketCap,
}: QuickBuyAnalyticsContext = {}): Record<string, string | number> {
  const { SOURCE, ORIGINAL_ENTRY_POINT, MARKET_CAP } = QuickBuyEventProperties;
  return {
    ...(source && { [SOURCE]: source }),
    ...(originalEntryPoint && { [ORIGINAL_ENTRY_POINT]: originalEntryPoint }),
    ...(typeof marketCap === 'number' && { [MARKET_CAP]: marketCap }),
  };
}

const FIRST_ENTRY_POINTS = [
  'leaderboard',
  'trader_profile',
  'notification',
  'deep_link',
  'home_carousel',
  'trader_feed',
] as const;
export type QuickBuyOriginalEntryPoint = (typeof FIRST_ENTRY_POINTS)[number];

export const narrowQuickBuyOriginalEntryPoint = (value: string | undefined): QuickBuyOriginalEntryPoint | undefined =>
  FIRST_ENTRY_POINTS.find((entryPoint) => entryPoint === value);

const FROM_POSITION_SOURCE: Record<string, QuickBuyOriginalEntryPoint> = {
  leaderboard: 'leaderboard',
  notification: 'notification',
  deep_link: 'deep_link',
  home_carousel: 'home_carousel',
  profile_position: 'trader_profile',
  trader_feed: 'trader_feed',
};
const FROM_PROFILE_SOURCE: Record<string, QuickBuyOriginalEntryPoint> = {
  leaderboard: 'leaderboard',
  notification: 'notification',
  deep_link: 'trader_profile',
  home_carousel: 'home_carousel',
  trader_feed: 'trader_feed',
};

const resolve = (map: Record<string, QuickBuyOriginalEntryPoint>, source: string | undefined) =>
  source !== undefined && Object.hasOwn(map, source) ? map[source] : undefined;

export const resolveQuickBuyOriginalEntryPointFromPositionSource = (source: string | undefined) =>
  resolve(FROM_POSITION_SOURCE, source);
export const resolveQuickBuyOriginalEntryPointFromProfile = (source: string | undefined) =>
  resolve(FROM_PROFILE_SOURCE, source);
