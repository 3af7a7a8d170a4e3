const KEPT_REQUESTS = 1000;

/** Remembers the latest requests to each service, so that a test can see what the wallet really sent. */
export class Recorder {
  readonly #requests = new Map<string, object[]>();

  add(service: string, request: object): void {
    const requests = this.#requests.get(service) ?? [];
    requests.push({ at: Date.now(), ...request });
    if (requests.length > KEPT_REQUESTS) requests.shift();
    this.#requests.set(service, requests);
  }

  read(service: string): object[] {
    return this.#requests.get(service) ?? [];
  }

  /** The services that have been asked since their records were cleared. */
  names(): string[] {
    return [...this.#requests.keys()];
  }

  clear(service: string): void {
    this.#requests.delete(service);
  }
}
