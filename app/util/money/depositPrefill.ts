/** Why a deposit is made. */
export type MoneyAccountDepositIntent = 'card' | 'addKusd' | (string & {});

type Switches = {
  remotePrefillEnabled: boolean;
  abTestPrefillEnabled: boolean;
  intent?: MoneyAccountDepositIntent;
  /** Whoever brings their kUSD brings all of it. */
  forceAddKusd?: boolean;
};

/** Whether the deposit opens with an amount in it. A card is charged only what somebody has typed. */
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

// By the id of the deposit's transaction. They last no longer than the app runs.

export function setMoneyAccountDepositIntent(key: string | undefined, intent: MoneyAccountDepositIntent): void {
  if (key) intents.set(key.toLowerCase(), intent);
}

export const getMoneyAccountDepositIntent = (key: string | undefined): MoneyAccountDepositIntent | undefined =>
  key ? intents.get(key.toLowerCase()) : undefined;

export const clearMoneyAccountDepositIntent = (key: string | undefined): void =>
  void intents.delete(key?.toLowerCase() ?? '');
