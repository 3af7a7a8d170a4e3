import type { IncomingHttpHeaders } from 'node:http';
import type { GenericSchema, InferOutput } from 'valibot';

export type { Surroundings } from '../createSurroundings';

/** A stand-in. Write `satisfies Backend` behind it, so that its commands keep their types. */
export type Backend = Panel & {
  /**
   * What it answers below /<its name>, by scenario; one whose answers a client reads has `empty` and `wrong` too. The
   * conditions of the line come by themselves.
   */
  scenarios: { normal: Respond; [scenario: string]: Respond };
  /** Takes a socket below /<its name>. A `RequestError` that it throws refuses the handshake. */
  onSocket?(socket: Socket, request: BackendRequest): void | Promise<void>;
  /** What it answers at http://<its name>.localhost and http://<site>.<its name>.localhost. */
  pages?: Respond;
  /** Whatever else it offers to the stand-ins that `use` it. */
  [offer: string]: unknown;
};

/** What tests and people can do and see. */
export type Panel = {
  commands?: Record<string, Command>;
  /** For the world's page, by label: codes, links, played devices. */
  notes?(): Record<string, string> | Promise<Record<string, string>>;
};

export type Respond = (request: BackendRequest) => Answer | Promise<Answer>;

export type BackendRequest = {
  method: string;
  /** What follows the stand-in's name or origin: "/" or longer. */
  path: string;
  query: Record<string, string>;
  /** The query with its repeated names. */
  search: URLSearchParams;
  headers: IncomingHttpHeaders;
  /** JSON, or else the text. */
  body: unknown;
  bytes: Buffer;
  /** For a page, what stands before the stand-in's name in its host. */
  site?: string;
  /** Aborts when the line has ended. */
  signal: AbortSignal;
};

/**
 * Text and bytes go out as they are, anything else as JSON. An async iterable goes out piece by piece, and breaks the
 * line off by throwing.
 */
export type Answer = { status?: number; headers?: Record<string, string>; body?: unknown };

export type Socket = {
  /** Text and bytes go out as they are, anything else as JSON. */
  send(message: unknown): void;
  /** A message is bytes, JSON, or else its text. Each waits until the one before has been dealt with. */
  onMessage(listener: (message: unknown) => void | Promise<void>): void;
  onClose(listener: () => void): void;
  close(code?: number, reason?: string): void;
};

export type Command<Input extends GenericSchema = GenericSchema, Result = unknown> = {
  input: Input;
  /** Its result travels as JSON. */
  run(input: InferOutput<Input>): Result | Promise<Result>;
  /** Puts it on the world's page, with a field for each member of the example. */
  button?: { label: string; example: Record<string, unknown> };
};

/** Only lets the types of `run` follow from `input`. */
export function command<Input extends GenericSchema, Result>(declared: Command<Input, Result>): Command<Input, Result> {
  return declared;
}

export const notFound: Answer = { status: 404, body: { error: 'Not found' } };
