import { endTrace, type TraceName, trace } from '~/util/trace';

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

/** By id, the stages under way. */
const openChildren = new Map<string, ChildName>();

/** Starts measuring a stage of a purchase, and gives the id by which it is ended. */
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
