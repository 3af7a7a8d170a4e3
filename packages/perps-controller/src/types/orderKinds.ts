/** The order types of the order form. Stored with unfinished forms: add new ones, never change existing ones. */
export type PerpsOrderKind = 'market' | 'limit' | PerpsTriggerOrderKind | PerpsStrategyOrderKind;
export type PerpsTriggerOrderKind = 'stop_market' | 'stop_limit' | 'take_profit_market' | 'take_profit_limit';
export type PerpsStrategyOrderKind = 'twap' | 'scale' | 'chase';

export type PerpsTriggerDirection = 'take_profit' | 'stop';

/** GTC waits until cancelled, IOC cancels what is not filled at once, ALO never fills at once. */
export type PerpsTimeInForce = 'GTC' | 'IOC' | 'ALO';
