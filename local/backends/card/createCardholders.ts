/** The addresses that issuers have given a card, as the accounts API tells them. */
export function createCardholders() {
  const addresses = new Set<string>();
  return {
    add: (address: string) => void addresses.add(address.toLowerCase()),
    has: (address: string) => addresses.has(address.toLowerCase()),
  };
}
