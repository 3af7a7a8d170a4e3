/*
 * Keeps a WebSocket in step with the simulated phone's settings. Each change runs `#match`, which
 * lets `#open` replace the connection only if the wanted token differs from the one in use.
 * `#socket` marks the current connection, so late events of a replaced one are ignored.
 */
import { simulatedPhone } from '~/platform/simulated-phone';

const PAUSE_MS = 1000;

type Options = { url: string; onPush(data: Record<string, string>): void };

/** The simulated phone's connection to the push service. It is open while the phone has a token and a network. */
export class PushSocket {
  readonly #options: Options;
  #isFollowing = false;
  #socket: WebSocket | undefined;
  #token = '';
  #retry: ReturnType<typeof setTimeout> | undefined;

  constructor(options: Options) {
    this.#options = options;
  }

  follow(): void {
    if (!this.#isFollowing) simulatedPhone.onChange(() => this.#match());
    this.#isFollowing = true;
    this.#match();
  }

  #match(): void {
    const { isOnline, pushToken } = simulatedPhone.settings;
    // Being offline counts as having no token, so the network's return looks like a new token and
    // reconnects.
    const token = isOnline ? pushToken : '';
    if (token === this.#token) return;
    this.#token = token;
    this.#open();
  }

  #open(): void {
    // A retry still waiting would otherwise replace the new connection.
    clearTimeout(this.#retry);
    this.#socket?.close();
    this.#socket = undefined;
    if (!this.#token) return;
    // Replacing only the leading `http` also turns `https` into `wss`.
    const socket = new WebSocket(`${this.#options.url.replace(/^http/, 'ws')}/line?token=${this.#token}`);
    this.#socket = socket;
    socket.addEventListener('message', ({ data }) => {
      if (socket === this.#socket) this.#options.onPush(JSON.parse(String(data)));
    });
    socket.addEventListener('error', () => undefined);
    socket.addEventListener('close', () => {
      // A socket that `#open` closed itself is no longer current here, so it starts no retry.
      if (socket === this.#socket) this.#retry = setTimeout(() => this.#open(), PAUSE_MS);
    });
  }
}
