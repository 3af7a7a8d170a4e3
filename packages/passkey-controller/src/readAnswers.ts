/*
 * Checks the answers of an authenticator and extracts what must be stored from them. Both readers
 * first check the client data, then the RP id hash and the flags. A registration yields the public
 * key bytes, which a later assertion needs to verify its signature; both also yield the counter.
 */
import { sha256 } from '@noble/hashes/sha2';
import { bytesToHex, concatBytes } from '@noble/hashes/utils';
import { base64urlnopad } from '@scure/base';
import { decode, decodeFirst } from 'cborg';
import type { AuthenticationResponse, RegistrationResponse } from './types';
import { verifySignature } from './verifySignature';

/** The RP ids and origins for which responses are accepted. */
export type RelyingParty = { expectedRPID: readonly string[]; expectedOrigin: readonly string[] };

type Client = { type: string; challenge: string; origin: string; crossOrigin: boolean };

const FLAGS = { userPresent: 1, userVerified: 4, hasCredential: 64 };

export function readClientData(clientDataJSON: string): Client {
  // Object() turns a parsed null into {}, so the fields become the text "undefined" and fail the
  // later checks instead of breaking the destructuring.
  const { type, challenge, origin, crossOrigin } = Object(
    JSON.parse(new TextDecoder().decode(base64urlnopad.decode(clientDataJSON))),
  );
  return {
    type: String(type),
    challenge: String(challenge),
    origin: String(origin),
    crossOrigin: crossOrigin === true,
  };
}

/** Returns the new credential. The caller must check the challenge. Throws when the response is invalid. */
export function readRegistration({ id, response }: RegistrationResponse, party: RelyingParty) {
  checkClient(readClientData(response.clientDataJSON), 'webauthn.create', party);
  const { authData } = Object(decode(base64urlnopad.decode(response.attestationObject)));
  if (!(authData instanceof Uint8Array)) throw new Error('The answer holds no credential');
  const { flags, counter } = checkAuthenticatorData(authData, party);
  if (!(flags & FLAGS.hasCredential)) throw new Error('The answer holds no credential');
  // The header takes 37 bytes and the AAGUID 16, so the id length sits at 53 and 54, high byte
  // first. With 0 and 16, the id fills bytes 55 to 70 and the key starts at 71.
  const idLength = authData[53]! * 256 + authData[54]!;
  const credentialId = authData.subarray(55, 55 + idLength);
  if (idLength === 0 || base64urlnopad.encode(credentialId) !== id)
    throw new Error('The answer is for another credential');
  const rest = authData.subarray(55 + idLength);
  // Extension data may follow the key, so one item is decoded to find where the key ends, and its
  // original bytes are kept. COSE labels are integers, which need Maps.
  const [, after] = decodeFirst(rest, { useMaps: true });
  return { publicKey: base64urlnopad.encode(rest.subarray(0, rest.length - after.length)), counter };
}

/**
 * Returns the authenticator's new counter. The caller must check the challenge. Throws when the response is invalid.
 */
export function readAssertion(
  { id, response }: AuthenticationResponse,
  credential: { id: string; publicKey: string },
  party: RelyingParty,
): number {
  if (id !== credential.id) throw new Error('The answer is from another credential');
  checkClient(readClientData(response.clientDataJSON), 'webauthn.get', party);
  const data = base64urlnopad.decode(response.authenticatorData);
  const { counter } = checkAuthenticatorData(data, party);
  // The signature covers the raw authenticator data followed by the hash of the client data, so
  // the bytes are hashed as received, not serialised again.
  const signed = concatBytes(data, sha256(base64urlnopad.decode(response.clientDataJSON)));
  const publicKey = base64urlnopad.decode(credential.publicKey);
  if (!verifySignature(publicKey, signed, base64urlnopad.decode(response.signature))) {
    throw new Error('The signature is wrong');
  }
  return counter;
}

function checkClient({ type, origin, crossOrigin }: Client, expectedType: string, { expectedOrigin }: RelyingParty) {
  if (type !== expectedType) throw new Error('The answer is of another kind');
  if (crossOrigin || !expectedOrigin.includes(origin)) throw new Error('The answer comes from elsewhere');
}

function checkAuthenticatorData(data: Uint8Array, { expectedRPID }: RelyingParty) {
  if (data.length < 37) throw new Error('The answer is too short');
  const hash = bytesToHex(data.subarray(0, 32));
  if (!expectedRPID.some((id) => bytesToHex(sha256(new TextEncoder().encode(id))) === hash)) {
    throw new Error('The answer is for somebody else');
  }
  const flags = data[32]!;
  // Both bits are required: 0x05 passes, while 0x01, present but not verified, throws.
  if (!(flags & FLAGS.userPresent && flags & FLAGS.userVerified)) throw new Error('The owner was not asked');
  // The offset of `data` is added because it may be a view into a larger buffer.
  const counter = new DataView(data.buffer, data.byteOffset + 33, 4).getUint32(0);
  return { flags, counter };
}
