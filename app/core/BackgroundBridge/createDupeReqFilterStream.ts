import { isId, ObjectStream } from '@nembra/json-rpc-engine';
import { isObject } from '@nembra/primitives';
import { sha256 } from '@noble/hashes/sha2';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils';
import { getInvokedMethod } from '~/core/RPCMethods';

export const THREE_MINUTES = 3 * 60 * 1000;

/** Requests that may be answered again, because nothing is signed or paid for them. */
const REPEATABLE =
  /^(eth_(?!send|sign)|net_|web3_|nembra_getProviderState$|wallet_(get|revoke|createSession$|requestPermissions$|watchAsset$|(add|switch)EthereumChain$))/;

type SeenRequest = { digest: string; isRepeatable: boolean; answer?: unknown; time: number };

/**
 * Lets a request that signs or pays through once: a page may repeat one after a reconnect, and gets the first answer
 * again. After a refusal or an error, the repeated request is a new one. An app that was reloaded may count its ids from
 * one again, so the id of an answered request can be that of a different one. `getChainId` is for requests that do not
 * name their chain.
 */
export function createDupeReqFilterStream(answers?: ObjectStream, getChainId?: () => string): ObjectStream {
  // In order of arrival, so the oldest comes first.
  const seen = new Map<unknown, SeenRequest>();
  const sweep = setInterval(() => {
    const limit = Date.now() - THREE_MINUTES;
    for (const [id, { time }] of seen) {
      if (time > limit) break;
      seen.delete(id);
    }
  }, THREE_MINUTES);
  answers?.onData((answer) => {
    if (!isObject(answer)) return;
    const request = seen.get(answer.id);
    if (request?.isRepeatable || answer.error) seen.delete(answer.id);
    else if (request) request.answer = answer;
  });
  return new ObjectStream({
    write(message, push) {
      const id = isObject(message) ? message.id : undefined;
      // A message without a valid id gets no answer, so its repetition does no harm.
      if (isId(id)) {
        const request = describeRequest(message, getChainId?.());
        const earlier = seen.get(id);
        if (earlier && !earlier.answer) return;
        if (earlier?.digest === request.digest) {
          answers?.push(earlier.answer);
          return;
        }
        seen.delete(id);
        seen.set(id, { ...request, time: Date.now() });
      }
      push(message);
    },
    destroy() {
      clearInterval(sweep);
      seen.clear();
    },
  });
}

function describeRequest(message: unknown, chainId?: string): Pick<SeenRequest, 'digest' | 'isRepeatable'> {
  const { method, params } = Object(message);
  const isRepeatable = REPEATABLE.test(String(getInvokedMethod({ method, params })));
  // A page could fill the memory with long requests, so only their digests are kept.
  const digest = isRepeatable ? '' : bytesToHex(sha256(utf8ToBytes(JSON.stringify([chainId, method, params]))));
  return { digest, isRepeatable };
}
