// Sheets that are open, by account. What fails there is told there, and a payment must not end with an older sheet.
const openSheets = new Map<string, number>();
const change = (address: string, by: number) =>
  openSheets.set(address.toLowerCase(), (openSheets.get(address.toLowerCase()) ?? 0) + by);

/** Gives what to call when the sheet goes. */
export function noteOpenBuy(address: string): () => void {
  change(address, 1);
  return () => change(address, -1);
}

export const isBuyOpen = (address: string): boolean => (openSheets.get(address.toLowerCase()) ?? 0) > 0;
