/** Remembers which prompts were shown for which account group since the app was started. */
export class ModalSessionTracker {
  static #instance: ModalSessionTracker | undefined;
  readonly #shown = new Map<string, Set<string>>();

  static getInstance(): ModalSessionTracker {
    ModalSessionTracker.#instance ??= new ModalSessionTracker();
    return ModalSessionTracker.#instance;
  }

  hasShownModal(trackingKey: string, modalId: string): boolean {
    return this.#shown.get(trackingKey)?.has(modalId) ?? false;
  }

  markModalAsShown(trackingKey: string, modalId: string): void {
    const shown = this.#shown.get(trackingKey) ?? new Set();
    this.#shown.set(trackingKey, shown.add(modalId));
  }

  reset(): void {
    this.#shown.clear();
  }

  resetForAccountGroup(trackingKey: string): void {
    this.#shown.delete(trackingKey);
  }
}
