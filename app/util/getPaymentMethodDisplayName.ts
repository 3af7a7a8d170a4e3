const DISPLAY_NAMES = new Map([['debit-credit-card', 'Debit']]);

/** The short name of a fiat payment method, if it has one, else the fallback. */
export function getPaymentMethodDisplayName(id: string, fallback: string): string {
  return DISPLAY_NAMES.get(id) ?? fallback;
}
