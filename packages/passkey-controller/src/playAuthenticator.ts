/*
 * Plays a passkey authenticator in memory for tests. One call makes a key pair, a credential id
 * and a PRF secret; `create` answers a registration with them, and `get` signs a challenge with
 * the same key. Both share the user handle and the counter, so `create` must run first if the
 * answer of `get` is to carry the registered handle.
 */
import { createHash, createHmac, generateKeyPairSync, randomBytes, sign } from 'node:crypto';
import { encode } from 'cborg';
import type { AuthenticationOptions, AuthenticationResponse, RegistrationOptions, RegistrationResponse } from './types';

const sha256 = (data: string | Uint8Array) => createHash('sha256').update(data).digest();
const text = (data: Uint8Array) => Buffer.from(data).toString('base64url');

/**
 * Each entry returns the private key and the public key as COSE pairs. Label 1 is the key type and
 * 3 the algorithm; the negative labels hold the curve and its coordinates, or for RSA the modulus
 * and exponent.
 */
const KEYS = {
  EdDSA: () => {
    const { publicKey, privateKey } = generateKeyPairSync('ed25519');
    const { x = '' } = publicKey.export({ format: 'jwk' });
    return {
      privateKey,
      cose: [
        [1, 1],
        [3, -8],
        [-1, 6],
        [-2, Buffer.from(x, 'base64url')],
      ],
    };
  },
  ES256: () => {
    const { publicKey, privateKey } = generateKeyPairSync('ec', { namedCurve: 'P-256' });
    const { x = '', y = '' } = publicKey.export({ format: 'jwk' });
    const point = [
      [-2, Buffer.from(x, 'base64url')],
      [-3, Buffer.from(y, 'base64url')],
    ];
    return { privateKey, cose: [[1, 2], [3, -7], [-1, 1], ...point] };
  },
  RS256: () => {
    const { publicKey, privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048 });
    const { n = '', e = '' } = publicKey.export({ format: 'jwk' });
    const numbers = [
      [-1, Buffer.from(n, 'base64url')],
      [-2, Buffer.from(e, 'base64url')],
    ];
    return { privateKey, cose: [[1, 3], [3, -257], ...numbers] };
  },
};

type Wrong = { origin?: string; rpId?: string; flags?: number; id?: string; type?: string };

/** An authenticator for tests, made with Node's own cryptography. `wrong` makes its next answers so. */
export function playAuthenticator({ algorithm, hasPrf }: { algorithm: keyof typeof KEYS; hasPrf: boolean }) {
  const { privateKey, cose } = KEYS[algorithm]();
  const [id, prfKey] = [randomBytes(16), randomBytes(32)];
  let userHandle = '';
  let counter = 0;

  const client = (type: string, challenge: string, { origin = 'https://vornel.example', type: other }: Wrong) =>
    Buffer.from(JSON.stringify({ type: other ?? type, challenge, origin, crossOrigin: false }));
  // Lays out the 37 bytes that open authenticator data: 32 for the RP id hash, 1 for the flags and
  // 4 for the big-endian counter.
  const head = (rpId: string, flags: number, wrong: Wrong) => {
    const count = Buffer.alloc(4);
    count.writeUInt32BE(counter);
    return Buffer.concat([sha256(wrong.rpId ?? rpId), Buffer.of(wrong.flags ?? flags), count]);
  };

  return {
    setCounter(next: number) {
      counter = next;
    },
    create({ rp, user, challenge }: RegistrationOptions, wrong: Wrong = {}): RegistrationResponse {
      userHandle = user.id;
      const key = encode(new Map(cose as [number, unknown][]));
      // The id length takes two bytes, high byte first: 0 and 16 for this id.
      const credential = Buffer.concat([Buffer.alloc(16), Buffer.of(0, id.length), id, key]);
      // 0x45 is 0x40 + 0x04 + 0x01: credential included, user verified, user present.
      const authData = Buffer.concat([head(rp.id, 0x45, wrong), credential]);
      return {
        id: text(id),
        response: {
          clientDataJSON: text(client('webauthn.create', challenge, wrong)),
          attestationObject: text(encode({ fmt: 'none', attStmt: {}, authData: new Uint8Array(authData) })),
          transports: ['internal'],
        },
        clientExtensionResults: {},
      };
    },
    get({ rpId, challenge, extensions }: AuthenticationOptions, wrong: Wrong = {}): AuthenticationResponse {
      // Counts before answering, so after `setCounter(7)` the next answer reports 8.
      counter += 1;
      const clientData = client('webauthn.get', challenge, wrong);
      const data = head(rpId, 0x05, wrong);
      const signed = Buffer.concat([data, sha256(clientData)]);
      const salt = extensions.prf?.eval.first;
      // Depends on the secret and the salt alone, so a later answer to the same salt gives the
      // same output.
      const first = hasPrf && salt ? text(createHmac('sha256', prfKey).update(salt).digest()) : undefined;
      // Ed25519 does its own hashing, so Node's `sign` takes null as the digest name there.
      return {
        id: wrong.id ?? text(id),
        response: {
          clientDataJSON: text(clientData),
          authenticatorData: text(data),
          signature: text(sign(algorithm === 'EdDSA' ? null : 'sha256', signed, privateKey)),
          userHandle,
        },
        clientExtensionResults: first ? { prf: { results: { first } } } : {},
      };
    },
  };
}
