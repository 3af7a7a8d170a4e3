/*
 * Builds the two kinds of headers that the venue asks for, and obtains the credentials that the
 * second kind needs. The wallet first signs typed data for the L1 headers, and requestApiKey
 * exchanges these for credentials. From then on getL2Headers authenticates requests with an HMAC
 * keyed by the secret, without the wallet. Both kinds carry a timestamp, taken from the host's
 * corrected clock unless the caller of getL2Headers passes one.
 */
import { correctedNow } from '@nembra/controller-host';
import { tryParseJson } from '@nembra/primitives';
import { hmac } from '@noble/hashes/hmac';
import { sha256 } from '@noble/hashes/sha2';
import { utf8ToBytes } from '@noble/hashes/utils';
import { base64 } from '@scure/base';
import * as v from 'valibot';
import type { PredictSigner } from '../types/signer';
import { POLYGON_MAINNET_CHAIN_ID } from './contracts';
import { fetchWithTimeout } from './fetchWithTimeout';
import { getClobEndpoint } from './platform';
import { signTypedData } from './signing';

/** The owner's credentials at the venue. Secret: they stay in memory. */
export type ApiKeyCreds = { apiKey: string; secret: string; passphrase: string };
type ClobPlace = { clobVersion?: 'v1' | 'v2'; clobBaseUrl?: string };

/**
 * The text is signed but not sent in the headers, so the venue must know it word for word.
 * Changing it makes the signature useless.
 */
export const MSG_TO_SIGN = 'This message attests that I control the given wallet';

const getSeconds = () => Math.floor(correctedNow() / 1000);

/** These headers prove that the wallet belongs to the owner. */
export async function getL1Headers({ signer }: { signer: PredictSigner }): Promise<Record<string, string>> {
  const { address } = signer;
  // Read once, because the signed message and the POLY_TIMESTAMP header must hold the same value.
  const timestamp = String(getSeconds());
  const signature = await signTypedData(signer, {
    domain: { name: 'ClobAuthDomain', version: '1', chainId: POLYGON_MAINNET_CHAIN_ID },
    types: {
      EIP712Domain: [
        { name: 'name', type: 'string' },
        { name: 'version', type: 'string' },
        { name: 'chainId', type: 'uint256' },
      ],
      ClobAuth: [
        { name: 'address', type: 'address' },
        { name: 'timestamp', type: 'string' },
        { name: 'nonce', type: 'uint256' },
        { name: 'message', type: 'string' },
      ],
    },
    primaryType: 'ClobAuth',
    message: { address, timestamp, nonce: 0, message: MSG_TO_SIGN },
  });
  // The '0' repeats the nonce in the signed message; the two must change together.
  return { POLY_ADDRESS: address, POLY_SIGNATURE: signature, POLY_TIMESTAMP: timestamp, POLY_NONCE: '0' };
}

export type L2HeadersRequest = {
  /** `requestPath` is without the query. */
  l2HeaderArgs: { method: string; requestPath: string; body?: string };
  /** In seconds. */
  timestamp?: number;
  address?: string;
  apiKey?: Partial<ApiKeyCreds>;
};

/** These headers prove that a request comes from the holder of the credentials. */
export async function getL2Headers({
  l2HeaderArgs: { method, requestPath, body },
  timestamp = getSeconds(),
  address = '',
  apiKey = {},
}: L2HeadersRequest): Promise<Record<string, string>> {
  // The signed text is joined without separators in this order, for example
  // '1700000000GET/balance-allowance/update'. `body` must be exactly the text that is sent, and an
  // absent one adds nothing. Missing credentials become empty headers instead of an error.
  return {
    POLY_ADDRESS: address,
    POLY_SIGNATURE: buildPolyHmacSignature(apiKey.secret ?? '', `${timestamp}${method}${requestPath}${body ?? ''}`),
    POLY_TIMESTAMP: String(timestamp),
    POLY_API_KEY: apiKey.apiKey ?? '',
    POLY_PASSPHRASE: apiKey.passphrase ?? '',
  };
}

function buildPolyHmacSignature(secret: string, message: string): string {
  // Accepts the secret in the URL-safe or the plain alphabet, with or without padding, by reducing
  // it to one form first.
  const plain = secret.replaceAll('-', '+').replaceAll('_', '/').replace(/=+$/, '');
  // The decoder insists on padding to a multiple of four: 43 characters are filled up to 44 with
  // one '='. The signature below goes back to the URL-safe alphabet and keeps its padding.
  const key = base64.decode(plain.padEnd(Math.ceil(plain.length / 4) * 4, '='));
  return base64
    .encode(hmac(sha256, key, utf8ToBytes(message)))
    .replaceAll('+', '-')
    .replaceAll('/', '_');
}

const CredentialSchema = v.pipe(v.string(), v.nonEmpty());
const CredentialsSchema = v.object({
  apiKey: CredentialSchema,
  secret: CredentialSchema,
  passphrase: CredentialSchema,
});

/**
 * Undefined has one meaning, that a POST was answered with 400. Other failures throw the caller's
 * fixed text.
 */
async function requestApiKey(url: string, init: RequestInit, failure: string): Promise<ApiKeyCreds | undefined> {
  const response = await fetchWithTimeout(url, init);
  if (response.status === 400 && init.method === 'POST') return undefined;
  if (!response.ok) throw new Error(failure);
  // A malformed answer may contain a part of a secret, so the error must not quote it.
  const credentials = v.safeParse(CredentialsSchema, tryParseJson(response.text));
  if (!credentials.success) throw new Error(failure);
  return credentials.output;
}

export async function deriveApiKey({ signer, ...place }: ClobPlace & { signer: PredictSigner }): Promise<ApiKeyCreds> {
  const url = `${getClobEndpoint(place)}/auth/derive-api-key`;
  const credentials = await requestApiKey(url, { headers: await getL1Headers({ signer }) }, 'Failed to derive API key');
  // The request has no `method`, so requestApiKey cannot return undefined for it.
  return credentials!;
}

/** Returns the existing credentials if the owner has some. */
export async function createApiKey(request: ClobPlace & { signer: PredictSigner }): Promise<ApiKeyCreds> {
  const { signer, ...place } = request;
  const url = `${getClobEndpoint(place)}/auth/api-key`;
  const init = { method: 'POST', headers: await getL1Headers({ signer }), body: '' };
  // Deriving builds new L1 headers, so the wallet signs a second time. Other failures of the
  // creation throw and do not lead here.
  return (await requestApiKey(url, init, 'Failed to create API key')) ?? deriveApiKey(request);
}
