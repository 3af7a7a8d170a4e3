import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Duplex } from 'node:stream';

/** An error answer. Its message tells the sender what to do instead. */
export class RequestError extends Error {
  override readonly name = 'RequestError';

  constructor(
    readonly status: number,
    message: string,
  ) {
    super(message);
  }
}

export async function readBody(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(chunk);
  return Buffer.concat(chunks);
}

/** Parses a body: JSON, or text if it is none; undefined if it is empty. */
export function parseBody(body: Buffer): unknown {
  const text = body.toString();
  if (text === '') return undefined;
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

/** Keeps text and bytes unchanged, and converts anything else to JSON. */
export function toPayload(value: unknown): string | Uint8Array {
  return typeof value === 'string' || value instanceof Uint8Array ? value : JSON.stringify(value);
}

/**
 * Ends a connection with an invalid answer. If it were just closed, a browser would take it for a stale connection
 * and silently repeat the request.
 */
export function breakLine(connection: Duplex | null): void {
  connection?.end('HTTP/1.1 502 Broken\r\ncontent-length: 1\r\ncontent-length: 2\r\n\r\n');
}

/** Reads the stand-in and the site from a host such as "widget.ramp.localhost:8787". */
export function readPageHost(host = ''): { name: string; site?: string } | undefined {
  const [, site, name] = /^(?:(.+)\.)?([^.]+)\.localhost(?::\d+)?$/.exec(host) ?? [];
  return name ? { name, site } : undefined;
}

export function sendJson(response: ServerResponse, status: number, value: unknown): void {
  const text = JSON.stringify(value);
  response.writeHead(status, { 'content-type': 'application/json' }).end(text);
}

/** Sets the CORS headers: the browser form of the wallet is served from another port. */
export function allowBrowsers(request: IncomingMessage, response: ServerResponse): void {
  response.setHeader('access-control-allow-origin', '*');
  response.setHeader('access-control-allow-methods', 'GET, POST, PUT, PATCH, DELETE');
  response.setHeader('access-control-allow-headers', request.headers['access-control-request-headers'] ?? '*');
  response.setHeader('access-control-expose-headers', '*');
  response.setHeader('access-control-max-age', '600');
}
