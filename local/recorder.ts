const KEPT_REQUESTS = 1000;

/** Records the latest requests to each service, so that tests can check what the wallet sent. */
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

  /** The services with recorded requests. */
  names(): string[] {
    return [...this.#requests.keys()];
  }

  clear(service: string): void {
    this.#requests.delete(service);
  }
}
