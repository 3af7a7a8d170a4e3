/** The code in an order's id: what follows "/orders/", or the whole id where that is missing. */
export function extractOrderCode(providerOrderId: string): string {
  return providerOrderId.split('/orders/')[1] ?? providerOrderId;
}
