/**
 * The common code of an order: the provider's plain code, the code with the provider's path and the API's id all return
 * the same one.
 */
export function getInternalOrderCode(order: string | { id?: string; providerOrderId?: string }): string {
  if (typeof order === 'string') return lastStep(order);
  return lastStep(order.providerOrderId) || lastStep(order.id);
}

export function lastStep(path = ''): string {
  return path.slice(path.lastIndexOf('/') + 1).trim();
}
