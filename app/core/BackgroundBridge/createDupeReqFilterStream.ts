import { isId, ObjectStream } from '@nembra/json-rpc-engine';
import { isObject } from '@nembra/primitives';

export const THREE_MINUTES = 3 * 60 * 1000;

/** Requests that may be answered again, because nothing is signed or paid for them. */
const REPEATABLE =
  /^(eth_(?!send|sign)|net_|web3_|nembra_getProviderState$|wallet_(get|revoke|createSession$|requestPermissions$|watchAsset$|(add|switch)EthereumChain$))/;
/** Of longer requests, only the beginning is compared: a page could fill the memory with them. */
const LONGEST_COMPARED = 10_000;

type SeenRequest = { text: string; isRepeatable: boolean; isAnswered: boolean; time: number };

/**
 * Lets each request through once: a page may repeat one after a reconnect, and answering both would sign twice. An app
 * that was reloaded may count its ids from one again, so the id of an answered request can be that of a new one.
 */
export function createDupeReqFilterStream(answers?: ObjectStream): ObjectStream {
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
    const id = isObject(answer) ? answer.id : undefined;
    const request = seen.get(id);
    if (request?.isRepeatable) seen.delete(id);
    else if (request) request.isAnswered = true;
  });
  return new ObjectStream({
    write(message, push) {
      const id = isObject(message) ? message.id : undefined;
      // A message without a valid id gets no answer, so its repetition does no harm.
      if (isId(id)) {
        const request = describeRequest(message);
        const earlier = seen.get(id);
        if (earlier && (!earlier.isAnswered || earlier.text === request.text)) return;
        seen.delete(id);
        seen.set(id, { ...request, isAnswered: false, time: Date.now() });
      }
      push(message);
    },
    destroy() {
      clearInterval(sweep);
      seen.clear();
    },
  });
}

function describeRequest(message: unknown): Pick<SeenRequest, 'text' | 'isRepeatable'> {
  const { method, params } = Object(message);
  const invoked = method === 'wallet_invokeMethod' ? Object(Object(params).request).method : method;
  return {
    text: JSON.stringify([method, params]).slice(0, LONGEST_COMPARED),
    isRepeatable: REPEATABLE.test(String(invoked)),
  };
}
