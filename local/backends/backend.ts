import type { IncomingHttpHeaders } from 'node:http';
import type { GenericSchema, InferOutput } from 'valibot';

export type { Surroundings } from '../createSurroundings';

/** A stand-in back end. Write `satisfies Backend` behind it, so that its commands keep their types. */
export type Backend = Panel & {
  /**
   * Answers requests below /<its name>, by scenario. A stand-in with a client in the wallet also has `empty` and
   * `wrong`. Network faults are added to every stand-in.
   */
  scenarios: { normal: Respond; [scenario: string]: Respond };
  /** Accepts web sockets below /<its name>. A thrown `RequestError` refuses the handshake. */
  onSocket?(socket: Socket, request: BackendRequest): void | Promise<void>;
  /** Serves web pages at http://<its name>.localhost and http://<site>.<its name>.localhost. */
  pages?: Respond;
  /** Other members are an API for the stand-ins that `use` this one. */
  [offer: string]: unknown;
};

/** What tests and the start page can do with a stand-in. */
export type Panel = {
  commands?: Record<string, Command>;
  /** Labelled texts for the start page: codes, links, simulated devices. */
  notes?(): Record<string, string> | Promise<Record<string, string>>;
};

export type Respond = (request: BackendRequest) => Answer | Promise<Answer>;

export type BackendRequest = {
  method: string;
  /** The path after the stand-in's name or origin, at least "/". */
  path: string;
  query: Record<string, string>;
  /** The query, for names that occur more than once. */
  search: URLSearchParams;
  headers: IncomingHttpHeaders;
  /** Parsed JSON, or the text if it is none. */
  body: unknown;
  bytes: Buffer;
  /** For a page, the subdomain before the stand-in's name. */
  site?: string;
  /** Aborts when the client has disconnected. */
  signal: AbortSignal;
};

/**
 * Text and bytes are sent unchanged, anything else as JSON. An async iterable is streamed; when it throws, the
 * connection breaks.
 */
export type Answer = { status?: number; headers?: Record<string, string>; body?: unknown };

export type Socket = {
  /** Sends text and bytes unchanged, anything else as JSON. */
  send(message: unknown): void;
  /** Messages arrive as bytes, parsed JSON or text, one at a time: the next waits for the listener's promise. */
  onMessage(listener: (message: unknown) => void | Promise<void>): void;
  onClose(listener: () => void): void;
  close(code?: number, reason?: string): void;
};

export type Command<Input extends GenericSchema = GenericSchema, Result = unknown> = {
  input: Input;
  /** The result is sent as JSON. */
  run(input: InferOutput<Input>): Result | Promise<Result>;
  /** Shows the command on the start page, with a field for each member of `example`. */
  button?: { label: string; example: Record<string, unknown> };
};

/** Infers the types of `run` from `input`. */
export function command<Input extends GenericSchema, Result>(declared: Command<Input, Result>): Command<Input, Result> {
  return declared;
}

export const notFound: Answer = { status: 404, body: { error: 'Not found' } };
