import { createPublicKey, verify } from 'node:crypto';
import { base58 } from '@scure/base';
import { RequestError } from '../../http';

const REFUSED = new RequestError(401, 'The token is not valid');
/** What stands before a raw Ed25519 key to make it a DER one. */
const DER_HEAD = Buffer.from('302a300506032b6570032100', 'hex');

/** Whom a relay token was signed by: `did:key:z…`, the key itself. Refuses one that is false or too old. */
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
    // It is no token at all.
  }
  throw REFUSED;
}

const readJson = (part: string): unknown => JSON.parse(Buffer.from(part, 'base64url').toString());
