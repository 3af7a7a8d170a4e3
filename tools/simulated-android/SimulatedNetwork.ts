import { WebSocket } from 'ws';
import { WORLD_OF_BUNDLE } from '../lib/bundle';

type Header = [name: string, value: string];
type Init = { credentials: 'include' | 'omit'; headers: Header[]; method: string; redirect: RequestRedirect };
type Listener = (...values: unknown[]) => void;
/** Classes of the phone's script engine: it does not recognise those of Node. */
export type Realm = { Error: ErrorConstructor; Uint8Array: Uint8ArrayConstructor };
/**
 * What happens to a request: it is not sent, its answer is lost or breaks off in the middle, or the answer stays
 * awaited however much time passes.
 */
export type Fate = 'unsent' | 'unanswered' | 'cut off' | 'awaited';

/** A request that takes longer counts as never answered, and the phone's time continues without it. */
const PATIENCE_MS = 15_000;
/** After this silence a stream or socket counts as idle. */
const SILENCE_MS = 50;

/**
 * The phone's way to the local back ends. Requests behave as with the native half of Expo's `fetch`, and sockets as with that of
 * React Native: their errors, and a body that breaks off and is handed over as if it were whole.
 */
export class SimulatedNetwork {
  /** The addresses of all requests that would bring a site its cookies, which the phone has from the pages it visited. */
  readonly askedWithCookies: string[] = [];
  readonly #worldUrl: string;
  readonly #fates: { request: RegExp; fate: Fate }[] = [];
  /** The awaited answers, each with the time until which the phone's clock waits for it. */
  readonly #awaited = new Map<object, number>();

  constructor(worldUrl: string) {
    this.#worldUrl = worldUrl;
  }

  /** Decides the fate of the next request that matches. */
  decide(request: RegExp, fate: Fate): void {
    this.#fates.push({ request, fate });
  }

  get isBusy(): boolean {
    return [...this.#awaited.values()].some((until) => until > Date.now());
  }

  await(work: object, isQuiet = false): void {
    this.#awaited.set(work, Date.now() + (isQuiet ? SILENCE_MS : PATIENCE_MS));
  }

  end(work: object): void {
    this.#awaited.delete(work);
  }

  /** Replaces the fixed port of the back ends in the bundle with the real one. */
  toRealAddress(address: string): string {
    const url = new URL(address);
    const { port } = new URL(WORLD_OF_BUNDLE.android);
    if (url.port === port && /^127\.0\.0\.1$|\.localhost$/.test(url.hostname)) url.port = new URL(this.#worldUrl).port;
    return url.href;
  }

  takeFate(request: string): Fate | undefined {
    const index = this.#fates.findIndex((decided) => decided.request.test(request));
    return index < 0 ? undefined : this.#fates.splice(index, 1)[0]?.fate;
  }

  /** The native half of Expo's `fetch`. */
  createFetchModule(getRealm: () => Realm): object {
    const network = this;
    return {
      NativeResponse: class extends SimulatedResponse {
        constructor() {
          super(network, getRealm());
        }
      },
      NativeRequest: class {
        readonly #response: SimulatedResponse;
        constructor(response: SimulatedResponse) {
          this.#response = response;
        }
        start(url: string, init: Init, body: Uint8Array | null) {
          return this.#response.request(url, init, body);
        }
        cancel() {
          this.#response.cancel();
        }
      },
    };
  }

  /** React Native's sockets. */
  createSocketModule(emit: (event: string, values: object) => void): object {
    const sockets = new Map<number, WebSocket>();
    const send = (data: string | Buffer, id: number) => {
      const socket = sockets.get(id);
      if (socket?.readyState !== WebSocket.OPEN) return;
      this.await(socket, true);
      socket.send(data);
    };
    return {
      connect: (url: string, protocols: string[] | null, { headers }: { headers: object }, id: number) => {
        const socket = new WebSocket(this.toRealAddress(url), protocols ?? [], {
          headers: { ...headers },
        });
        sockets.set(id, socket);
        this.await(socket);
        const tell = (event: string, values: object) => {
          this.await(socket, true);
          emit(event, { id, ...values });
        };
        socket.on('open', () => tell('websocketOpen', { protocol: socket.protocol }));
        socket.on('message', (data: Buffer, isBinary: boolean) => {
          const encoding = isBinary ? 'base64' : 'utf8';
          tell('websocketMessage', { type: isBinary ? 'binary' : 'text', data: data.toString(encoding) });
        });
        socket.on('error', ({ message }) => tell('websocketFailed', { message }));
        socket.on('close', (code, reason) => tell('websocketClosed', { code, reason: `${reason}` }));
      },
      send,
      sendBinary: (text: string, id: number) => send(Buffer.from(text, 'base64'), id),
      close: (_code: number, _reason: string, id: number) => sockets.get(id)?.close(),
    };
  }
}

class SimulatedResponse {
  readonly #network: SimulatedNetwork;
  readonly #realm: Realm;
  readonly #listeners = new Map<string, Listener>();
  readonly #aborting = new AbortController();
  #answer: Response | undefined;
  #parts: Uint8Array[] = [];
  #isStreaming = false;
  #isComplete = false;
  #whole: Promise<void> = Promise.resolve();

  constructor(network: SimulatedNetwork, realm: Realm) {
    this.#network = network;
    this.#realm = realm;
  }

  async request(url: string, { credentials, headers, method, redirect }: Init, body: Uint8Array | null): Promise<void> {
    const network = this.#network;
    const { host } = new URL(url);
    const request = `${method} ${url} ${body ? Buffer.from(body) : ''}`;
    if (credentials === 'include') network.askedWithCookies.push(url);
    const fate = network.takeFate(request);
    if (fate === 'unsent') throw this.#fail(`java.net.UnknownHostException: Unable to resolve host "${host}"`);
    network.await(this);
    try {
      const answer = await fetch(network.toRealAddress(url), {
        method,
        redirect,
        // Some answers of the back ends name the host that was asked.
        headers: [...headers, ['User-Agent', 'okhttp/4.12.0'], ['X-Forwarded-Host', host]],
        body: body ? Buffer.from(body) : undefined,
        signal: this.#aborting.signal,
      });
      if (fate === 'unanswered') throw new Error('unexpected end of stream');
      if (fate === 'awaited') return await this.#waitForEver();
      this.#answer = answer;
      this.#whole = this.#receive(answer, fate === 'cut off');
    } catch (error) {
      network.end(this);
      throw this.#fail(`java.io.IOException: ${(error as Error).message}`);
    }
  }

  cancel(): void {
    this.#aborting.abort();
  }

  startStreaming(): Uint8Array | null {
    const parts = this.#takeParts();
    if (this.#isComplete) return parts;
    this.#isStreaming = true;
    if (parts.length > 0) this.#emit('didReceiveResponseData', parts);
    return null;
  }

  cancelStreaming(): void {
    this.cancel();
  }

  async text(): Promise<string> {
    await this.#whole;
    return Buffer.from(this.#takeParts()).toString('utf8');
  }

  async arrayBuffer(): Promise<ArrayBufferLike> {
    await this.#whole;
    return this.#takeParts().buffer;
  }

  addListener(event: string, listener: Listener) {
    this.#listeners.set(event, listener);
    return { remove: () => void this.#listeners.delete(event) };
  }

  get _rawHeaders(): Header[] {
    return [...(this.#answer?.headers ?? [])];
  }

  get status(): number {
    return this.#answer?.status ?? -1;
  }

  get statusText(): string {
    return this.#answer?.statusText ?? '';
  }

  get url(): string {
    return this.#answer?.url ?? '';
  }

  get redirected(): boolean {
    return this.#answer?.redirected ?? false;
  }

  /**
   * When the connection breaks, the phone hands over what has arrived as the whole body, unless the app reads the
   * stream.
   */
  async #receive({ body }: Response, breaksOff: boolean): Promise<void> {
    try {
      for await (const part of body ?? []) {
        const taken = new this.#realm.Uint8Array(breaksOff ? part.subarray(0, part.length / 2) : part);
        if (this.#isStreaming) this.#emit('didReceiveResponseData', taken);
        else this.#parts.push(taken);
        this.#network.await(this, this.#isStreaming);
        if (breaksOff) throw new Error('unexpected end of stream');
      }
      if (this.#isStreaming) this.#emit('didComplete');
    } catch (error) {
      if (this.#isStreaming) this.#emit('didFailWithError', (error as Error).message);
    }
    this.#isComplete = true;
    this.#network.end(this);
  }

  #waitForEver(): Promise<never> {
    this.#network.end(this);
    return new Promise(() => {});
  }

  #takeParts(): Uint8Array {
    const parts = this.#parts.splice(0);
    return new this.#realm.Uint8Array(Buffer.concat(parts));
  }

  #emit(event: string, ...values: unknown[]): void {
    this.#listeners.get(event)?.(...values);
  }

  #fail(cause: string): Error {
    return new this.#realm.Error(`Call to function 'NativeRequest.start' has been rejected.\n→ Caused by: ${cause}`);
  }
}
