/**
 * The one code of an order, whatever form it comes in: the provider's bare code, the same with the provider's path, and
 * the API's own id give the same.
 */
export function getInternalOrderCode(order: string | { id?: string; providerOrderId?: string }): string {
  if (typeof order === 'string') return lastStep(order);
  return lastStep(order.providerOrderId) || lastStep(order.id);
}

export function lastStep(path = ''): string {
  return path.slice(path.lastIndexOf('/') + 1).trim();
}
