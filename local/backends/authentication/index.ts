/*
 * Serves sign-in and profile routes from memory. A client asks for a nonce, signs it and trades
 * the signature for a login token, which then buys short access tokens; pairing, batch nonces,
 * account proofs and dashboard tokens need such an access token. One store of nonces serves both
 * the sign-in and the account proofs. Pairings and proven addresses last as long as the object
 * that createAuthentication returns.
 */
import { createHash } from 'node:crypto';
import { createProofMessage } from '@nembra/profile-metrics-controller';
import { secp256k1 } from '@noble/curves/secp256k1';
import { sha256 } from '@noble/hashes/sha2';
import { utf8ToBytes } from '@noble/hashes/utils';
import * as v from 'valibot';
import type { Hex } from 'viem';
import { verifyMessage } from 'viem/utils';
import { RequestError } from '../../http';
import { type Backend, command, type Surroundings } from '../backend';
import { readInput } from '../readInput';
import { endpoints } from '../route';
import { Nonces } from './Nonces';
import { issueToken, readToken, requireProfile } from './tokens';

export { issueToken, readToken, requireProfile } from './tokens';

const ACCESS_SECONDS = 3600;
/**
 * 30 days, or 2,592,000 seconds. Trading a login token for an access token does not use it up.
 */
const LOGIN_SECONDS = 30 * 86_400;
const DASHBOARD_SECONDS = 300;

/**
 * A compressed secp256k1 key in lower-case hex: 02 or 03, then 32 bytes. One fixed spelling
 * matters, because the nonce check and the profile id both work on the text of the key.
 */
const PublicKeySchema = v.pipe(v.string(), v.regex(/^0[23][0-9a-f]{64}$/));
const LoginSchema = v.object({
  public_key: PublicKeySchema,
  nonce: v.string(),
  signature: v.pipe(v.string(), v.regex(/^[0-9a-f]{128}$/)),
  client: v.object({ agent: v.string(), kestlytics_id: v.string(), app_version: v.string() }),
});

const IdentifiersSchema = v.pipe(v.array(v.string()), v.maxLength(50));
const ProvenAccountSchema = v.object({
  address: v.string(),
  scopes: v.array(v.string()),
  proof: v.object({ nonce: v.string(), signature: v.string() }),
});
type ProvenAccount = v.InferOutput<typeof ProvenAccountSchema>;
const MetricsSchema = v.object({ kestlytics_id: v.string(), accounts: v.array(ProvenAccountSchema) });

/** Creates a profile for each public key that signs a nonce, and issues its tokens. Below /api/v2. */
export function createAuthentication(world: Surroundings) {
  const nonces = new Nonces(world.now);
  // Leads from a paired profile to its canonical one; a profile without an entry is its own.
  const canonicalIds = new Map<string, string>();
  const profileOf = (id: string) => ({ profile_id: id, canonical_profile_id: canonicalIds.get(id) ?? id });

  const provenAccounts = new Map<string, string[]>();

  async function checkProof({ address, proof: { nonce, signature } }: ProvenAccount): Promise<void> {
    const message = createProofMessage({ address, nonce });
    const isProven = await verifyMessage({ address: address as Hex, message, signature: signature as Hex });
    // The nonce is tested first, so it is spent even when verifyMessage has returned false.
    if (!nonces.use(nonce, address) || !isProven) throw new RequestError(400, 'A proof is not valid');
  }

  const normal = endpoints({
    'POST /api/v2/nonce': ({ body }) => ({
      body: nonces.create(readInput(v.object({ identifier: PublicKeySchema }), body).identifier),
    }),
    'POST /api/v2/login': async ({ body }) => {
      const { public_key: publicKey, nonce, signature } = readInput(LoginSchema, body);
      // The signed text names both the nonce and the key, so a signature does not fit another of
      // either.
      const message = sha256(utf8ToBytes(`nembra:sign-in:${nonce}:${publicKey}`));
      if (!nonces.use(nonce, publicKey) || !secp256k1.verify(signature, message, publicKey)) {
        throw new RequestError(401, 'The signature or its nonce is not valid');
      }
      const id = toProfileId(publicKey);
      return { body: { login_token: await issueToken(id, 'login', LOGIN_SECONDS), profile: profileOf(id) } };
    },
    'POST /api/v2/token': async ({ headers }) => {
      // A missing header arrives as undefined and ends in a 401. Asking for 'login' keeps an
      // access token from renewing itself.
      const id = await readToken(headers.authorization?.replace(/^Bearer /, ''), 'login');
      return { body: { access_token: await issueToken(id, 'access', ACCESS_SECONDS), expires_in: ACCESS_SECONDS } };
    },
    'POST /api/v2/profile/pair': async (request) => {
      const first = await requireProfile(request);
      const { tokens } = readInput(v.object({ tokens: v.array(v.string()) }), request.body);
      // Reads every token before anything is stored: one bad token rejects the request and pairs
      // nobody.
      const others = await Promise.all(tokens.map((token) => readToken(token, 'access')));
      // Uses the canonical id of the first profile, not its own: if B already points to A, pairing
      // B with C makes C point to A.
      for (const id of others) canonicalIds.set(id, profileOf(first).canonical_profile_id);
      return { body: { profiles: [first, ...others].map(profileOf) } };
    },
    'POST /api/v2/qx-qr-login/token': async (request) => ({
      body: { token: await issueToken(await requireProfile(request), 'dashboard', DASHBOARD_SECONDS) },
    }),
    'POST /api/v2/nonce/batch': async (request) => {
      await requireProfile(request);
      const { identifiers } = readInput(v.object({ identifiers: IdentifiersSchema }), request.body);
      // Identifiers are free text here, not just public keys. For an account proof it must be the
      // address, letter for letter, because checkProof spends the nonce under that address.
      return { body: identifiers.map((identifier) => nonces.create(identifier)) };
    },
    'POST /api/v2/profile/accounts': async (request) => {
      const profile = await requireProfile(request);
      const { accounts } = readInput(MetricsSchema, request.body);
      // The first bad proof throws before provenAccounts changes, so a request adds all of its
      // accounts or none.
      for (const account of accounts) await checkProof(account);
      provenAccounts.set(profile, [...(provenAccounts.get(profile) ?? []), ...accounts.map(({ address }) => address)]);
      return { status: 204 };
    },
  });

  return {
    scenarios: {
      normal,
      empty: () => ({ body: {} }),
      wrong: () => ({ body: { nonce: 7, login_token: '\r\n', access_token: '', expires_in: -1 } }),
    },
    commands: {
      /** The accounts of each profile, in the order in which the wallet named them. */
      readAccounts: command({ input: v.object({}), run: () => Object.fromEntries(provenAccounts) }),
    },
  } satisfies Backend;
}

/** Derived from the key: a profile keeps its id when the local back ends start anew. */
function toProfileId(publicKey: string): string {
  return createHash('sha256').update(publicKey).digest('hex').slice(0, 32);
}
