/*
 * Keeps in the Redux store the surface and region of orders made without a buy screen. Setting,
 * reading and deleting all derive the key with `extractOrderCode`, so a context stored under
 * `/providers/harbourpay/orders/a-1` is also found and deleted by `a-1`.
 */
import {
  clearHeadlessOrderContexts,
  removeHeadlessOrderContextEntry,
  setHeadlessOrderContextEntry,
} from '~/actions/headlessOrderContexts';
import { ReduxService } from '~/core/redux/ReduxService';
import type { HeadlessOrderContext } from '~/reducers/headlessOrderContexts';
import { extractOrderCode } from '~/util/ramps';

/** Records that no buy screen was open when an order was made. Accepts any form of the order's id. */
export function setHeadlessOrderContext(orderId: string, { rampSurface, region }: HeadlessOrderContext): void {
  // Copies just these two fields, so anything else on the caller's object stays out of the store.
  const context = { rampSurface, region };
  ReduxService.store.dispatch(setHeadlessOrderContextEntry({ key: extractOrderCode(orderId), context }));
}

export function getHeadlessOrderContext(orderId: string): HeadlessOrderContext | undefined {
  const entry = ReduxService.store.getState().headlessOrderContexts[extractOrderCode(orderId)];
  return entry && { rampSurface: entry.rampSurface, region: entry.region };
}

export function deleteHeadlessOrderContext(orderId: string): void {
  ReduxService.store.dispatch(removeHeadlessOrderContextEntry(extractOrderCode(orderId)));
}

export function resetHeadlessOrderContexts(): void {
  ReduxService.store.dispatch(clearHeadlessOrderContexts());
}
