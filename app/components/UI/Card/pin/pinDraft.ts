let draft: string | null = null;

/** Passes a PIN from its first entry to its second, in memory only. */
export const setPinDraft = (pin: string): void => {
  draft = pin;
};
export const getPinDraft = (): string | null => draft;
export const clearPinDraft = (): void => {
  draft = null;
};
