import { isSessionRequest, type SessionRequest } from '@nembra/mobile-wallet-protocol';
import { base64 } from '@scure/base';
import { Inflate } from 'fflate';
import * as v from 'valibot';

const MAX_PAYLOAD_LENGTH = 1_048_576;
/** No character needs more than three bytes. */
const MAX_PAYLOAD_BYTES = MAX_PAYLOAD_LENGTH * 3;
/** One such piece expands to 4 MB at most. */
const PIECE_BYTES = 4096;

const TextSchema = v.pipe(v.string(), v.maxLength(2000));
const ConnectionRequestSchema = v.object({
  sessionRequest: v.custom<SessionRequest>(isSessionRequest),
  metadata: v.object({
    dapp: v.object({
      name: TextSchema,
      url: TextSchema,
      icon: v.optional(v.pipe(v.string(), v.maxLength(10_000))),
    }),
    sdk: v.object({ version: v.optional(TextSchema), platform: v.optional(TextSchema) }),
    analytics: v.optional(v.object({ remote_session_id: v.optional(TextSchema) })),
  }),
});
/** The content of a dapp's link or code: how to reach the dapp, and who it claims to be. */
export type ConnectionRequest = v.InferOutput<typeof ConnectionRequestSchema>;
export type ConnectionMetadata = ConnectionRequest['metadata'];

export const isConnectionRequest = (value: unknown): value is ConnectionRequest => v.is(ConnectionRequestSchema, value);

/** Returns the JSON that a connect link carries in `p`, which is compressed if `c` is "1". */
export function parseMwpConnectPayload(url: string): unknown {
  const query = new URL(url).searchParams;
  const payload = query.get('p');
  if (!payload) throw new Error('No payload found in URL.');
  if (payload.length > MAX_PAYLOAD_LENGTH) throw new Error('Payload too large (max 1MB).');
  const text = query.get('c') === '1' ? decompressPayloadB64(payload) : payload;
  if (text.length > MAX_PAYLOAD_LENGTH) throw new Error('Decompressed payload too large (max 1MB).');
  return JSON.parse(text);
}

/** Expands a raw deflate stream piece by piece, because a small one can become larger than the phone's memory. */
export function decompressPayloadB64(payload: string): string {
  const compressed = base64.decode(payload);
  const pieces: Uint8Array[] = [];
  let length = 0;
  const inflate = new Inflate((piece) => {
    length += piece.length;
    if (length > MAX_PAYLOAD_BYTES) throw new Error('Decompressed payload too large (max 1MB).');
    pieces.push(piece);
  });
  for (let start = 0; start < compressed.length; start += PIECE_BYTES) {
    inflate.push(compressed.subarray(start, start + PIECE_BYTES), start + PIECE_BYTES >= compressed.length);
  }
  const bytes = new Uint8Array(length);
  let end = 0;
  for (const piece of pieces) {
    bytes.set(piece, end);
    end += piece.length;
  }
  return new TextDecoder().decode(bytes);
}

/** Shortens a link for logs. Its query contains keys and codes. */
export function redactUrl(url: string): string {
  const [address = ''] = url.split(/[?#]/, 1);
  return address.length < url.length ? `${address.slice(0, 200)}?[REDACTED]` : address.slice(0, 200);
}
