/*
 * Answers requests for a security verdict with results that depend on the chosen scenario. One
 * shared handler checks method and path, then passes validation requests to the scenario's judge,
 * which may look for screened addresses or give a fixed verdict. Solana scans bypass the judge and
 * follow a flag instead. Nothing is remembered between requests.
 */
import { setTimeout as wait } from 'node:timers/promises';
import * as v from 'valibot';
import { type Answer, type Backend, notFound, type Respond } from '../backend';
import { readInput } from '../readInput';
import { screenedAddresses } from './addresses';

type Request = { method: string; params?: { data?: string }[] };

const SLOW_MS = 3_000;

const REASON_BY_SELECTOR: Record<string, string> = {
  '0x095ea7b3': 'approval_farming',
  '0x39509351': 'approval_farming',
  '0xa22cb465': 'set_approval_for_all_farming',
  '0xa9059cbb': 'transfer_farming',
  '0x23b872dd': 'transfer_from_farming',
};

/**
 * The security alerts API, which detects theft: POST /validate/<hex chain id> with a JSON-RPC request, or POST
 * /solana/message/scan with transactions.
 */
export function createSecurityAlerts() {
  // `isTheft` matters only to Solana scans, which the judge doesn't see. The scenarios that leave
  // it out therefore report such scans as successful.
  const answer =
    (judge: (request: Request) => Answer | Promise<Answer>, isTheft = false): Respond =>
    ({ method, path, body }) => {
      if (method === 'POST' && path === '/solana/message/scan') return scanSolana(body, isTheft);
      if (method !== 'POST' || !/^\/validate\/0x[0-9a-f]+$/i.test(path)) return notFound;
      const request = body as Request | undefined;
      return typeof request?.method === 'string'
        ? judge(request)
        : { status: 400, body: { error: 'Expected a request' } };
    };
  return {
    scenarios: {
      normal: answer(judgeByAddresses),
      empty: answer(() => verdict('Benign')),
      wrong: () => ({ body: { result_type: 7 } }),
      /** Reports every request as malicious. */
      malicious: answer((request) => verdict('Malicious', toReason(request)), true),
    },
  } satisfies Backend;
}

const SolanaScanSchema = v.object({
  method: v.literal('signAndSendTransaction'),
  encoding: v.literal('base64'),
  account_address: v.optional(v.pipe(v.string(), v.base64())),
  chain: v.literal('mainnet'),
  transactions: v.tuple([v.pipe(v.string(), v.base64())]),
  options: v.tuple([v.literal('simulation'), v.literal('validation')]),
  metadata: v.object({ url: v.null() }),
});

function scanSolana(body: unknown, isTheft: boolean): Answer {
  readInput(SolanaScanSchema, body);
  const reason = isTheft ? 'This trade would empty your account' : '';
  return { body: { status: isTheft ? 'ERROR' : 'SUCCESS', result: { validation: { reason } } } };
}

/**
 * The order of the tests sets the precedence: failing beats malicious, which beats suspicious. The
 * slow address only delays, so a request that names it and the malicious one waits three seconds
 * and is then reported as malicious.
 */
async function judgeByAddresses(request: Request): Promise<Answer> {
  // Call data contains addresses without "0x".
  const text = JSON.stringify(request.params ?? []).toLowerCase();
  const names = (address: string) => text.includes(address.slice(2));
  if (names(screenedAddresses.slow)) await wait(SLOW_MS);
  if (names(screenedAddresses.failing)) return { status: 500, body: { error: 'Internal error' } };
  if (names(screenedAddresses.malicious)) return verdict('Malicious', toReason(request));
  return names(screenedAddresses.suspicious) ? verdict('Warning', 'other') : verdict('Benign');
}

/**
 * For a transaction, the reason comes from the first ten characters of the data, "0x" and the
 * four-byte selector: "0xa9059cbb000..." gives transfer_farming, and an unlisted selector gives
 * other. Missing or empty call data counts as a plain coin transfer. Methods other than
 * eth_sendTransaction and personal_sign count as permits.
 */
function toReason({ method, params }: Request): string {
  if (method !== 'eth_sendTransaction') return method === 'personal_sign' ? 'raw_signature_farming' : 'permit_farming';
  const data = params?.[0]?.data ?? '0x';
  return data === '0x' ? 'raw_native_token_transfer' : (REASON_BY_SELECTOR[data.slice(0, 10)] ?? 'other');
}

/**
 * Any result type except Benign carries a feature, whatever the reason. The block and the call
 * count are fixed.
 */
function verdict(result_type: string, reason = ''): Answer {
  const features = result_type === 'Benign' ? [] : ['The request names an address that has been reported'];
  return { body: { result_type, reason, features, block: 1, providerRequestsCount: { eth_call: 1 } } };
}
