import { isId, ObjectStream } from '@nembra/json-rpc-engine';
import { isObject } from '@nembra/primitives';

export const THREE_MINUTES = 3 * 60 * 1000;

/** Lets each request through once: a page may repeat one after a reconnect, and answering both would sign twice. */
export function createDupeReqFilterStream(): ObjectStream {
  // In order of arrival, so the oldest comes first.
  const seenAt = new Map<unknown, number>();
  const sweep = setInterval(() => {
    const limit = Date.now() - THREE_MINUTES;
    for (const [id, time] of seenAt) {
      if (time > limit) break;
      seenAt.delete(id);
    }
  }, THREE_MINUTES);
  return new ObjectStream({
    write(message, push) {
      const id = isObject(message) ? message.id : undefined;
      // A message without a valid id gets no answer, so its repetition does no harm.
      if (isId(id)) {
        if (seenAt.has(id)) return;
        seenAt.set(id, Date.now());
      }
      push(message);
    },
    destroy() {
      clearInterval(sweep);
      seenAt.clear();
    },
  });
}
