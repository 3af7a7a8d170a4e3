import type { Hex } from '@nembra/primitives';

/** The client ids of all orders since the app was started. They outlive the provider, which is recreated. */
const ownOrders = new Set<unknown>();

/** Returns the chosen client id or a new one. */
export function createClientOrderId(chosen?: Hex): Hex {
  const id: Hex = chosen ?? `0x${crypto.randomUUID().replaceAll('-', '')}`;
  ownOrders.add(id);
  return id;
}

/** Whether this phone has placed the order with this client id since the app was started. */
export const isOwnOrder = (clientOrderId: unknown): boolean => ownOrders.has(clientOrderId);
