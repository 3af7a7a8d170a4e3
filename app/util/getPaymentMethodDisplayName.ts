const DISPLAY_NAMES = new Map([['debit-credit-card', 'Debit']]);

/** The short name of a way to pay with money, where it has one. */
export function getPaymentMethodDisplayName(id: string, fallback: string): string {
  return DISPLAY_NAMES.get(id) ?? fallback;
}
