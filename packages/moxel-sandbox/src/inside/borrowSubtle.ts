/**
 * Forwards WebCrypto calls from the worker to its page. Each method posts a numbered question and
 * returns a promise, which `hear` settles when the answer with the same number arrives; the script
 * in `pageScript.ts` does the work in between.
 */
const METHODS = [
  'encrypt',
  'decrypt',
  'sign',
  'verify',
  'digest',
  'generateKey',
  'deriveKey',
  'deriveBits',
  'importKey',
  'exportKey',
  'wrapKey',
  'unwrapKey',
];

type Answer = { cryptoId: number; result?: unknown; error?: string; name?: string };

/** A `crypto.subtle` for the worker, whose work the page does. */
export function borrowSubtle(post: (question: object) => void) {
  const waiting = new Map<number, { resolve(result: unknown): void; reject(error: Error): void }>();
  let lastId = 0;
  const ask =
    (method: string) =>
    (...args: unknown[]) =>
      new Promise((resolve, reject) => {
        lastId += 1;
        waiting.set(lastId, { resolve, reject });
        post({ cryptoId: lastId, method, args });
      });
  return {
    subtle: Object.fromEntries(METHODS.map((method) => [method, ask(method)])),
    hear({ cryptoId, result, error, name }: Answer): void {
      const question = waiting.get(cryptoId);
      waiting.delete(cryptoId);
      // A successful result can be undefined, so `error` decides. The name is copied because
      // callers tell WebCrypto failures apart by it.
      if (error === undefined) question?.resolve(result);
      else question?.reject(Object.assign(new Error(error), { name }));
    },
  };
}
