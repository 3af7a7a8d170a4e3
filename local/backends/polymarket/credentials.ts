/*
 * Issues API credentials to wallet owners and authenticates later requests with them. Creating and
 * deriving both recover the signer of a typed-data message from the headers, and that address is
 * the key into one in-memory map. Checking looks the credentials up by the address header and
 * recomputes an HMAC over the request. An owner has to create credentials before the other two can
 * succeed, and a new instance knows no owners.
 */
import { createHmac, timingSafeEqual } from 'node:crypto';
import type { IncomingHttpHeaders } from 'node:http';
import { type Address, getAddress, type Hex, isAddress, recoverTypedDataAddress } from 'viem';
import { POLYGON } from '../../chain/polymarketContracts';
import { RequestError } from '../../http';

export type ClobCredentials = { apiKey: string; secret: string; passphrase: string };

const MESSAGE = 'This message attests that I control the given wallet';
/**
 * The names, types and order of these fields enter the EIP-712 hash, so after a change here
 * recovery yields a different address for clients that sign the old shape.
 */
const CLOB_AUTH = [
  { name: 'address', type: 'address' },
  { name: 'timestamp', type: 'string' },
  { name: 'nonce', type: 'uint256' },
  { name: 'message', type: 'string' },
] as const;
const LONGEST_AGE_S = 300;

/** API credentials: an owner gets them for a signature, and authenticates with them from then on. */
export class Credentials {
  /**
   * Keys are checksummed addresses as `getAddress` writes them; a lookup with a lowercase address
   * would miss.
   */
  readonly #issued = new Map<Address, ClobCredentials>();

  /** Creates credentials; refuses an owner that already has some. */
  async create(headers: IncomingHttpHeaders): Promise<ClobCredentials> {
    const owner = await readSigner(headers);
    // Nothing is awaited between this test and the `set` below, so two simultaneous requests of
    // one owner can't both pass.
    if (this.#issued.has(owner)) throw new RequestError(400, 'Could not create api key');
    // Each value is an HMAC of the owner with its purpose as the key, so the three differ from
    // each other while one owner gets the same three in every run.
    const secretOf = (purpose: string) => createHmac('sha256', purpose).update(owner).digest();
    const id = secretOf('id').toString('hex');
    // The key takes the first 32 of 64 hex digits, grouped 8-4-4-4-12 like a UUID. The secret is
    // in the URL-safe base64 alphabet, which `check` decodes again.
    const credentials = {
      apiKey: [id.slice(0, 8), id.slice(8, 12), id.slice(12, 16), id.slice(16, 20), id.slice(20, 32)].join('-'),
      secret: secretOf('secret').toString('base64').replaceAll('+', '-').replaceAll('/', '_'),
      passphrase: secretOf('passphrase').toString('hex'),
    };
    this.#issued.set(owner, credentials);
    return credentials;
  }

  async derive(headers: IncomingHttpHeaders): Promise<ClobCredentials> {
    const known = this.#issued.get(await readSigner(headers));
    if (!known) throw new RequestError(400, 'Could not derive api key!');
    return known;
  }

  /** Checks a request's authentication code and returns its owner and key. `path` has no query. */
  check(request: { headers: IncomingHttpHeaders; method: string; path: string; text: string }): {
    owner: Address;
    apiKey: string;
  } {
    const { headers, method, path, text } = request;
    const address = readHeader(headers, 'address');
    // `getAddress` throws on malformed input, so `isAddress` goes first and a bad address ends in
    // the 401 below.
    const credentials = isAddress(address) ? this.#issued.get(getAddress(address)) : undefined;
    const timestamp = readTimestamp(headers);
    if (
      !credentials ||
      credentials.apiKey !== readHeader(headers, 'api_key') ||
      credentials.passphrase !== readHeader(headers, 'passphrase')
    ) {
      throw new RequestError(401, 'Unauthorized/Invalid api key');
    }
    // The code covers timestamp, method, path and body joined without separators, such as
    // `1700000000GET/orders`, so the client has to join exactly the same text.
    const expected = createHmac('sha256', Buffer.from(credentials.secret, 'base64url'))
      .update(`${timestamp}${method}${path}${text}`)
      .digest();
    const sent = Buffer.from(readHeader(headers, 'signature'), 'base64url');
    // `timingSafeEqual` throws when the lengths differ, hence the length test before it.
    if (sent.length !== expected.length || !timingSafeEqual(sent, expected)) {
      throw new RequestError(401, 'Unauthorized/Invalid api key');
    }
    return { owner: getAddress(address), apiKey: credentials.apiKey };
  }
}

async function readSigner(headers: IncomingHttpHeaders): Promise<Address> {
  const address = readHeader(headers, 'address');
  const timestamp = readTimestamp(headers);
  const refusal = new RequestError(401, 'Invalid L1 Request headers');
  if (!isAddress(address)) throw refusal;
  // A missing nonce counts as 0. A signature that can't be recovered becomes undefined, which
  // equals no address and so meets the same refusal as a wrong signer.
  const signer = await recoverTypedDataAddress({
    domain: { name: 'ClobAuthDomain', version: '1', chainId: POLYGON },
    types: { ClobAuth: CLOB_AUTH },
    primaryType: 'ClobAuth',
    message: { address, timestamp, nonce: BigInt(readHeader(headers, 'nonce') || 0), message: MESSAGE },
    signature: readHeader(headers, 'signature') as Hex,
  }).catch(() => undefined);
  if (signer !== getAddress(address)) throw refusal;
  return signer;
}

/** Reads the timestamp. It follows the client's clock, which can be behind the simulated one. */
function readTimestamp(headers: IncomingHttpHeaders): string {
  const timestamp = readHeader(headers, 'timestamp');
  // The distance counts in both directions: 299 seconds early or late passes, 300 doesn't. Text
  // that isn't a number gives NaN, which fails the comparison, and a missing header reads as 0,
  // which is far too old.
  const isFresh = Math.abs(Date.now() / 1000 - Number(timestamp)) < LONGEST_AGE_S;
  if (!isFresh) throw new RequestError(401, 'Unauthorized/Invalid timestamp');
  return timestamp;
}

/** Some gateways drop names with underscores, so each may also come with dashes. */
function readHeader(headers: IncomingHttpHeaders, name: string): string {
  // For `api_key` this tries `poly_api_key`, then `poly-api-key`. An absent header becomes an
  // empty string, so callers needn't handle undefined.
  const value = headers[`poly_${name}`] ?? headers[`poly-${name.replaceAll('_', '-')}`];
  return typeof value === 'string' ? value : '';
}
