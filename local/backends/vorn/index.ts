import { type VornReferralConfig, VornReferralErrorCode, type VornReferralMode } from '@nembra/vorn-protocol';
import { VORN_CHAIN_ID } from '../../chain/vornTokens';
import type { Answer, Backend, BackendRequest, Respond, Surroundings } from '../backend';
import { priceSeries } from './prices';
import { NETWORK_PROFILE, readPublicConfig } from './publicConfig';
import { MAX_DEPTH, ReferralTree, VORN_ROOT_WALLET } from './ReferralTree';
import { Refusal, unauthorized } from './refusal';
import { Sessions } from './Sessions';

type Call = { body: Record<string, unknown>; query: Record<string, string>; bearer?: string; host: string };
/** By method and path below /api/v1; each gives the envelope's data. */
type Endpoints = Record<string, (call: Call) => unknown>;

/** The VORN back end: sign-in, the referral tree and the public configuration. Accounts outlast a change of scenario. */
export function createVorn({ worldUrl, now }: Surroundings) {
  const sessions = new Sessions(now);
  const tree = new ReferralTree();

  const endpointsFor = (mode: VornReferralMode): Endpoints => ({
    'GET /public/config': () => readPublicConfig(worldUrl, mode === 'REQUIRED'),
    'GET /public/market-prices/VORN/history': ({ query }) => priceSeries('history', Number(query.days), now()),
    'GET /public/market-prices/VORN/candles': ({ query }) => priceSeries('candles', Number(query.days), now()),
    'GET /referrals/config': () => referralConfig(mode),
    'GET /referrals/me': ({ bearer }) => ({
      ...tree.describe(sessions.walletOf(bearer)),
      chainId: VORN_CHAIN_ID,
      network: NETWORK_PROFILE,
    }),
    'POST /auth/siwe/nonce': ({ body, host }) => sessions.begin(body, host),
    'POST /auth/siwe/verify': async ({ body }) => {
      const signIn = await sessions.verify(body);
      tree.join({ ...signIn, mode });
      return sessions.open(signIn.wallet);
    },
    'POST /auth/refresh': ({ body, bearer }) => sessions.renew(body, bearer),
  });
  const play =
    (mode: VornReferralMode, changes: Endpoints = {}): Respond =>
    (request) =>
      request.path === '/rpc/optimism'
        ? relay(worldUrl, request)
        : answer({ ...endpointsFor(mode), ...changes }, request);
  const refuse = (refusal: Refusal) => () => Promise.reject(refusal);

  return {
    scenarios: {
      normal: play('OPTIONAL'),
      empty: play('OPTIONAL', {
        'GET /public/market-prices/VORN/history': () => [],
        'GET /public/market-prices/VORN/candles': () => [],
      }),
      wrong: () => ({ body: { data: { chainId: 'ten' } } }),
      required: play('REQUIRED'),
      'default-root': play('OPTIONAL_DEFAULT_ROOT'),
      /** No inviter is good enough. */
      refusing: play('REQUIRED', {
        'POST /auth/siwe/nonce': ({ body, host }) => {
          if (body.inviterWallet) throw new Refusal(422, VornReferralErrorCode.InviterNotEligible);
          return sessions.begin(body, host);
        },
      }),
      /** Wants a signature under the sign-in to another site. */
      hostile: play('OPTIONAL', { 'POST /auth/siwe/nonce': ({ body }) => sessions.begin(body, 'exchange.example') }),
      /** Accepts no session any more. */
      unauthorized: play('OPTIONAL', {
        'GET /referrals/me': refuse(unauthorized()),
        'POST /auth/refresh': refuse(unauthorized()),
      }),
      missing: (request) => answer({}, request),
    },
    notes: () => ({ 'An inviter for a new wallet': VORN_ROOT_WALLET }),
  } satisfies Backend;
}

async function answer(endpoints: Endpoints, { method, path, query, headers, body }: BackendRequest): Promise<Answer> {
  try {
    const endpoint = endpoints[`${method} ${/^\/api\/v1(\/.*)/.exec(path)?.[1]}`];
    if (!endpoint) throw new Refusal(404, 'NOT_FOUND');
    const bearer = /^Bearer (.+)/.exec(headers.authorization ?? '')?.[1];
    const host = String(headers['x-forwarded-host'] ?? headers.host);
    return { body: { data: await endpoint({ body: Object(body), query, bearer, host }) } };
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    return { status: error.status, body: { error: { code: error.code } } };
  }
}

async function relay(worldUrl: string, { body }: BackendRequest): Promise<Answer> {
  const response = await fetch(`${worldUrl}/chains/${VORN_CHAIN_ID}`, { method: 'POST', body: JSON.stringify(body) });
  return { status: response.status, body: await response.json() };
}

function referralConfig(mode: VornReferralMode): VornReferralConfig {
  return {
    invitationRequired: mode === 'REQUIRED',
    mode,
    inputType: 'EVM_WALLET_ADDRESS',
    chainId: VORN_CHAIN_ID,
    network: NETWORK_PROFILE,
    rootConfigured: true,
    rootWallet: VORN_ROOT_WALLET,
    maxDepth: MAX_DEPTH,
    policyVersion: 'local-1',
    immutableBindings: true,
  };
}
