/** As long as the phone may take to ask its owner. */
export const WEBAUTHN_TIMEOUT_MS = 60_000;

/** Whoever changes the password answers first, and then chooses the new one. */
const LIFE_MS = 10 * 60_000;
const MOST = 20;

/** What was asked of authenticators. Each answer is taken once, and not for ever. */
export class Ceremonies<Ceremony extends { challenge: string; createdAt: number }> {
  readonly #open = new Map<string, Ceremony>();

  save(ceremony: Ceremony): void {
    this.#open.set(ceremony.challenge, ceremony);
    const [oldest] = this.#open.keys();
    if (this.#open.size > MOST && oldest) this.#open.delete(oldest);
  }

  find(challenge: string): Ceremony | undefined {
    const ceremony = this.#open.get(challenge);
    return ceremony && Math.abs(Date.now() - ceremony.createdAt) < LIFE_MS ? ceremony : undefined;
  }

  take(challenge: string): Ceremony | undefined {
    const ceremony = this.find(challenge);
    this.#open.delete(challenge);
    return ceremony;
  }
}
