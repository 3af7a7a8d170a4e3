import { endTrace, TRACES_CLEANUP_INTERVAL, TraceName, trace } from '~/util/trace';

/** The tags of the trace that measures a purchase from its first button to the order. */
export const RAMPS_BUY_CUF_TAG = {
  FEATURE: 'feature',
  SURFACE: 'surface',
  PATH: 'path',
  SUCCESS: 'success',
  REASON: 'reason',
  BOUNDARY: 'boundary',
  RAMP_TYPE: 'ramp_type',
} as const;
export const RAMPS_BUY_CUF_FEATURE = 'buy';
/** The screens from which a purchase can start. The caller that opens the flow passes one. */
export const RAMPS_BUY_CUF_SURFACE = {
  FUND_MENU: 'fund_menu',
  EMPTY_STATE: 'empty_state',
  DEEP_LINK: 'deep_link',
  TOKEN_BUY: 'token_buy',
  HOME_TOKEN_LIST: 'home_token_list',
  HOME: 'home',
  ACCOUNTS_MENU: 'accounts_menu',
  ACTIVITY: 'activity',
  CONFIRMATION: 'confirmation',
  CARD: 'card',
  ORDERS_LIST: 'orders_list',
  CASH: 'cash',
  EARN: 'earn',
  UNKNOWN: 'unknown',
} as const;
export type RampsBuySurface = (typeof RAMPS_BUY_CUF_SURFACE)[keyof typeof RAMPS_BUY_CUF_SURFACE];
export const RAMPS_BUY_CUF_BOUNDARY = { ORDER_DETAILS: 'order_details' } as const;
export const RAMPS_BUY_CUF_PATH = { WIDGET: 'widget', NATIVE: 'native' } as const;
export const RAMPS_BUY_CUF_END_REASON = {
  SUPERSEDED: 'superseded',
  TIMEOUT: 'timeout',
  BAILED: 'bailed',
  ERROR: 'error',
  CANCELLED: 'cancelled',
  ABANDONED: 'abandoned',
  HEADLESS: 'headless',
} as const;

type ChildName = typeof TraceName.RampBuyNativeToOrderCreated;
type Tags = Record<string, string | number | boolean>;

/** The tracing service ends the trace of a purchase that takes longer. */
export const RAMPS_BUY_CUF_TIMEOUT_MS = TRACES_CLEANUP_INTERVAL;

/** Starts the trace of a purchase. A trace that is still open ends as superseded. */
export function startRampsBuyCufTrace(surface: RampsBuySurface = RAMPS_BUY_CUF_SURFACE.UNKNOWN): void {
  const { FEATURE, SURFACE, RAMP_TYPE, SUCCESS, REASON } = RAMPS_BUY_CUF_TAG;
  endRampsBuyCufTrace({ [SUCCESS]: false, [REASON]: RAMPS_BUY_CUF_END_REASON.SUPERSEDED });
  isPurchaseOpen = true;
  const tags = { [FEATURE]: RAMPS_BUY_CUF_FEATURE, [SURFACE]: surface, [RAMP_TYPE]: 'UNIFIED_BUY_2' };
  trace({ name: TraceName.RampBuyFlow, tags });
}

/** Ends the trace of the purchase and of its open stages. */
export function endRampsBuyCufTrace(data: Tags): void {
  endOpenRampsBuyCufChildrenByName(TraceName.RampBuyNativeToOrderCreated, data);
  if (!isPurchaseOpen) return;
  isPurchaseOpen = false;
  endTrace({ name: TraceName.RampBuyFlow, data });
}

let isPurchaseOpen = false;

/** The open stages by id. */
const openChildren = new Map<string, ChildName>();

/** Starts the trace of a stage of a purchase, and returns the id that ends it. */
export function startRampsBuyCufChildTrace({ name, tags }: { name: ChildName; tags?: Tags }): string {
  const id = crypto.randomUUID();
  trace({ name, id, tags });
  openChildren.set(id, name);
  return id;
}

export function endRampsBuyCufChildTrace({ id, data }: { id: string; data?: Tags }): void {
  const name = openChildren.get(id);
  if (!name) return;
  openChildren.delete(id);
  endTrace({ name, id, data });
}

export function endOpenRampsBuyCufChildrenByName(name: ChildName, data?: Tags): void {
  for (const [id, openName] of [...openChildren]) if (openName === name) endRampsBuyCufChildTrace({ id, data });
}
