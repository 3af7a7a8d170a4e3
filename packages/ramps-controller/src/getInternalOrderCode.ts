import type { RampsOrder } from './orders';

/**
 * The code by which the wallet knows an order. A bare code, its form with the provider's path before it and the API's own
 * id name one order. Empty when there is none.
 */
export function getInternalOrderCode(order: string | Pick<RampsOrder, 'id' | 'providerOrderId'>): string {
  const candidates = typeof order === 'string' ? [order] : [order.providerOrderId, order.id];
  for (const candidate of candidates) {
    const code = (candidate ?? '').trim().replace(/\/+$/, '').split('/').at(-1)?.trim();
    if (code) return code;
  }
  return '';
}
