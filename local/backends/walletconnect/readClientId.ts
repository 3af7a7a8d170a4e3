import { createPublicKey, verify } from 'node:crypto';
import { base58 } from '@scure/base';
import { RequestError } from '../../http';

const REFUSED = new RequestError(401, 'The token is not valid');
/** The DER header of an Ed25519 public key. */
const DER_HEAD = Buffer.from('302a300506032b6570032100', 'hex');

/** The client id (`did:key:z…`) that signed a relay token. Throws for invalid and expired tokens. */
export function readClientId(token = ''): string {
  const [head = '', body = '', signature = ''] = token.split('.');
  try {
    const { alg } = readJson(head) as { alg: string };
    const { iss, exp } = readJson(body) as { iss: string; exp: number };
    const bytes = base58.decode(iss.replace('did:key:z', ''));
    const key = createPublicKey({
      key: Buffer.concat([DER_HEAD, bytes.subarray(2)]),
      format: 'der',
      type: 'spki',
    });
    const isGenuine = verify(null, Buffer.from(`${head}.${body}`), key, Buffer.from(signature, 'base64url'));
    if (alg === 'EdDSA' && isGenuine && exp * 1000 > Date.now()) return iss;
  } catch {
    // The text is not a token: refused below.
  }
  throw REFUSED;
}

const readJson = (part: string): unknown => JSON.parse(Buffer.from(part, 'base64url').toString());
