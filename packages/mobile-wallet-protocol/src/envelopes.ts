import { tryParseJson } from '@nembra/primitives';
import { base64 } from '@scure/base';
import * as v from 'valibot';
import { isPublicKey, isRelayChannel, isSessionId } from './sessionRequest';
import type { KeyManagerLike, Session } from './types';

const ChannelSchema = v.custom<string>(isRelayChannel);
const SecretSchema = v.pipe(v.string(), v.minLength(40), v.maxLength(64));

/** Shares and proofs of the code exchange. `codeExchange` checks them. */
const ShareSchema = v.optional(v.pipe(v.string(), v.maxLength(100)));
const ProofSchema = ShareSchema;

/** The wallet's answer to a request, encrypted with the request's public key. */
const OfferSchema = v.object({
  type: v.literal('offer'),
  sessionId: v.custom<string>(isSessionId),
  channel: ChannelSchema,
  publicKeyB64: v.custom<string>(isPublicKey),
  secret: SecretSchema,
  /** The wallet's share of the code exchange, for an untrusted request. */
  shareB64: ShareSchema,
  deadline: v.number(),
});
export type Offer = v.InferOutput<typeof OfferSchema>;

const ContentSchema = v.variant('type', [
  /** The other side accepts the offer, and from now on reads this mailbox. With a code, it proves that it knows it. */
  v.object({ type: v.literal('accept'), channel: ChannelSchema, shareB64: ShareSchema, proofB64: ProofSchema }),
  /** The wallet proves that it knows the code too. */
  v.object({ type: v.literal('confirm'), proofB64: v.string() }),
  /** If the wallet includes a new share, the user can type the code again. */
  v.object({
    type: v.literal('refuse'),
    reason: v.optional(v.picklist(['wrong-code', 'rejected'])),
    shareB64: ShareSchema,
  }),
  v.object({ type: v.literal('message'), data: v.unknown(), expiresAt: v.optional(v.number()) }),
  v.object({ type: v.literal('end') }),
]);
export type Content = v.InferOutput<typeof ContentSchema>;

const EnvelopeSchema = v.object({
  secret: SecretSchema,
  number: v.pipe(v.number(), v.safeInteger(), v.minValue(1)),
  content: ContentSchema,
});

type Keys = Pick<Session, 'secret' | 'ownPrivateKeyB64' | 'peerPublicKeyB64'>;

export function sealOffer(keymanager: KeyManagerLike, offer: Offer, publicKeyB64: string): Promise<string> {
  return keymanager.encrypt(JSON.stringify(offer), base64.decode(publicKeyB64));
}

/** Undefined unless this is an offer for this key. */
export async function openOffer(
  keymanager: KeyManagerLike,
  data: string,
  privateKey: Uint8Array,
): Promise<Offer | undefined> {
  return read(OfferSchema, await decrypt(keymanager, data, privateKey));
}

export function sealContent(
  keymanager: KeyManagerLike,
  { secret, peerPublicKeyB64 }: Keys,
  { number, content }: { number: number; content: Content },
): Promise<string> {
  return keymanager.encrypt(JSON.stringify({ secret, number, content }), base64.decode(peerPublicKeyB64));
}

/** Undefined unless the other side of this session wrote it for this side. */
export async function openContent(
  keymanager: KeyManagerLike,
  { secret, ownPrivateKeyB64 }: Keys,
  data: string,
): Promise<{ number: number; content: Content } | undefined> {
  const envelope = read(EnvelopeSchema, await decrypt(keymanager, data, base64.decode(ownPrivateKeyB64)));
  return envelope && isSameText(envelope.secret, secret) ? envelope : undefined;
}

async function decrypt(keymanager: KeyManagerLike, data: string, key: Uint8Array): Promise<string | undefined> {
  try {
    return await keymanager.decrypt(data, key);
  } catch {
    return undefined;
  }
}

function read<Schema extends v.GenericSchema>(
  schema: Schema,
  text: string | undefined,
): v.InferOutput<Schema> | undefined {
  const value = text === undefined ? undefined : tryParseJson(text);
  const result = v.safeParse(schema, value);
  return result.success ? result.output : undefined;
}

/** Takes the same time for equal and different texts, so that an attacker cannot guess a text step by step. */
export function isSameText(text: string, other: string): boolean {
  if (text.length !== other.length) return false;
  let difference = 0;
  for (let index = 0; index < text.length; index++) difference |= text.charCodeAt(index) ^ other.charCodeAt(index);
  return difference === 0;
}
