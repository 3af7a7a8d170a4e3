/*
 * Keeps nonces in memory under their own text, each with its identifier and expiry, so that a
 * later answer can be matched to them.
 */
import { randomBytes } from 'node:crypto';

export const NONCE_LIFE_SECONDS = 300;

/** Each nonce is valid once, for the identifier that it was issued to. */
export class Nonces {
  readonly #open = new Map<string, { identifier: string; expiresAt: number }>();

  constructor(readonly now: () => number) {}

  create(identifier: string) {
    const nonce = randomBytes(16).toString('hex');
    this.#open.set(nonce, { identifier, expiresAt: this.now() + NONCE_LIFE_SECONDS * 1000 });
    return { identifier, nonce, expires_in: NONCE_LIFE_SECONDS };
  }

  use(nonce: string, identifier: string): boolean {
    const made = this.#open.get(nonce);
    // Deleted before the checks, so an attempt with another identifier also spends the nonce.
    this.#open.delete(nonce);
    return made?.identifier === identifier && made.expiresAt > this.now();
  }
}
