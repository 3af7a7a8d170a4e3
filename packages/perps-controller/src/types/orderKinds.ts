/** How an order of the form executes. The texts are stored with pending order forms: add, never change. */
export type PerpsOrderKind = 'market' | 'limit' | PerpsTriggerOrderKind | PerpsStrategyOrderKind;
export type PerpsTriggerOrderKind = 'stop_market' | 'stop_limit' | 'take_profit_market' | 'take_profit_limit';
export type PerpsStrategyOrderKind = 'twap' | 'scale' | 'chase';

export type PerpsTriggerDirection = 'take_profit' | 'stop';

/** How long a limit order waits: until cancelled, not at all, or only if it takes nothing from the book. */
export type PerpsTimeInForce = 'GTC' | 'IOC' | 'ALO';
