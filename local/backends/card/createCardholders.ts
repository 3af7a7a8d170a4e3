/** The addresses that have a card. The accounts API reads them here. */
export function createCardholders() {
  const addresses = new Set<string>();
  return {
    add: (address: string) => void addresses.add(address.toLowerCase()),
    has: (address: string) => addresses.has(address.toLowerCase()),
  };
}
