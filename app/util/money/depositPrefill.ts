export type MoneyAccountDepositIntent = 'card' | 'addKusd' | (string & {});

type Switches = {
  remotePrefillEnabled: boolean;
  abTestPrefillEnabled: boolean;
  intent?: MoneyAccountDepositIntent;
  /** Prefills an 'addKusd' deposit, even with the other switches off: the user adds all their kUSD. */
  forceAddKusd?: boolean;
};

/**
 * Whether a deposit starts with a prefilled amount. A card deposit never does: the user must type what the card is
 * charged.
 */
export function isMoneyAccountDepositPrefillEnabled({
  remotePrefillEnabled,
  abTestPrefillEnabled,
  intent,
  forceAddKusd = false,
}: Switches): boolean {
  if (intent === 'card') return false;
  return (forceAddKusd && intent === 'addKusd') || (remotePrefillEnabled && abTestPrefillEnabled);
}

const intents = new Map<string, MoneyAccountDepositIntent>();

// The key is the id of the deposit's transaction. The intents are lost when the app ends.

export function setMoneyAccountDepositIntent(key: string | undefined, intent: MoneyAccountDepositIntent): void {
  if (key) intents.set(key.toLowerCase(), intent);
}

export const getMoneyAccountDepositIntent = (key: string | undefined): MoneyAccountDepositIntent | undefined =>
  key ? intents.get(key.toLowerCase()) : undefined;

export const clearMoneyAccountDepositIntent = (key: string | undefined): void =>
  void intents.delete(key?.toLowerCase() ?? '');
