import { isYoungerThan } from '@nembra/controller-host';
/** The time that the phone has for asking its owner. */
export const WEBAUTHN_TIMEOUT_MS = 60_000;

/**
 * The time that a challenge is valid. It is long because a user who changes the password confirms with the passkey
 * first, and then chooses the new password.
 */
const LIFE_MS = 10 * 60_000;
const MOST = 20;

/** The open challenges for authenticators. Each can be answered once, within a limited time. */
export class Ceremonies<Ceremony extends { challenge: string; createdAt: number }> {
  readonly #open = new Map<string, Ceremony>();

  save(ceremony: Ceremony): void {
    this.#open.set(ceremony.challenge, ceremony);
    const [oldest] = this.#open.keys();
    if (this.#open.size > MOST && oldest) this.#open.delete(oldest);
  }

  find(challenge: string): Ceremony | undefined {
    const ceremony = this.#open.get(challenge);
    return ceremony && isYoungerThan(LIFE_MS, ceremony.createdAt) ? ceremony : undefined;
  }

  take(challenge: string): Ceremony | undefined {
    const ceremony = this.find(challenge);
    this.#open.delete(challenge);
    return ceremony;
  }
}
