// Counts the open sheets by account. Errors are shown in the open sheet, and closing an older one must not cancel the
// payment.
const openSheets = new Map<string, number>();
const change = (address: string, by: number) =>
  openSheets.set(address.toLowerCase(), (openSheets.get(address.toLowerCase()) ?? 0) + by);

/** Returns a function to call when the sheet closes. */
export function noteOpenBuy(address: string): () => void {
  change(address, 1);
  return () => change(address, -1);
}

export const isBuyOpen = (address: string): boolean => (openSheets.get(address.toLowerCase()) ?? 0) > 0;
