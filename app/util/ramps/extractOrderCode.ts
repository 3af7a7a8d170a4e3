/** The code in an order's id: the part after "/orders/", or the whole id if it has no such part. */
export function extractOrderCode(providerOrderId: string): string {
  return providerOrderId.split('/orders/')[1] ?? providerOrderId;
}
