/*
 * Keeps the values in a private map of each instance behind promises, so an absent key reads as
 * undefined and its removal changes nothing.
 */
import type { StorageAdapter } from './StorageService';

/** Stores strings in memory until the app ends. */
export class InMemoryStorageAdapter implements StorageAdapter {
  readonly #texts = new Map<string, string>();

  async getItem(key: string): Promise<string | undefined> {
    return this.#texts.get(key);
  }

  async setItem(key: string, value: string): Promise<void> {
    this.#texts.set(key, value);
  }

  async removeItem(key: string): Promise<void> {
    this.#texts.delete(key);
  }
}
