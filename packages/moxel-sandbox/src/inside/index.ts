/*
 * Runs one Moxel inside a worker and answers the wallet's commands. At start-up it registers its
 * listeners, tames the environment with `nameTargets` and `lockdown`, and posts `ready`. After
 * that, `executeMoxel` evaluates the source in a compartment with the requested endowments and
 * keeps its exports, which `handleRequest` then calls. String messages carry the wallet's two
 * streams, commands and provider traffic; objects carry WebCrypto work between worker and page.
 */
import 'ses';
import { borrowSubtle } from './borrowSubtle';
import { createGlobals } from './createGlobals';
import { createProvider } from './createProvider';
import { nameTargets } from './nameTargets';
import type { Command, Failure, Send } from './types';

type Handler = (call: { origin: string; request: unknown }) => unknown;

const INTERNAL_ERROR = -32603;
const METHOD_NOT_FOUND = -32601;
const LONGEST_MESSAGE = 2_000;

const { parse, stringify } = JSON;
// This code runs in a worker, which has other types than a page.
const post = globalThis.postMessage.bind(globalThis) as (message: string | object) => void;
/**
 * Always posts a string: the page forwards strings to the wallet and treats anything else as a
 * WebCrypto question.
 */
const send: Send = (name, data) => post(stringify({ name, data }));

const providers = {
  'nembra-provider': createProvider('nembra-provider', send),
  'nembra-multichain-provider': createProvider('nembra-multichain-provider', send),
};
/**
 * Its `subtle` serves only where the worker has none of its own.
 */
const page = borrowSubtle(post);
/**
 * Set once evaluation has succeeded. If the source throws, it stays undefined and `executeMoxel`
 * may be called again.
 */
let exported: Record<string, unknown> | undefined;

const commands: Record<string, (params: never) => unknown> = {
  ping: () => 'OK',
  executeMoxel: ({ sourceCode, endowments }: { sourceCode: string; endowments: string[] }) => {
    if (exported) throw new Error('This sandbox runs a Moxel already');
    const { provider } = providers['nembra-provider'];
    const givers = createGlobals({
      moxel: { request: provider.request },
      ethereum: provider,
      multichain: providers['nembra-multichain-provider'].provider,
      subtle: globalThis.crypto.subtle ?? page.subtle,
    });
    // Checked before any giver is called. Own keys only, so that `toString` does not count as an
    // endowment.
    const unknown = endowments.find((name) => !Object.hasOwn(givers, name));
    if (unknown !== undefined) throw new Error(`There is no endowment "${unknown}"`);
    const module = { exports: {} as Record<string, unknown> };
    const globals = Object.fromEntries(endowments.map((name) => [name, givers[name]!()]));
    const compartment = new Compartment({ ...globals, module, exports: module.exports });
    compartment.globalThis.self = compartment.globalThis;
    compartment.evaluate(sourceCode);
    // Read after evaluation, because the source may replace the object with `module.exports = {
    // ... }`.
    exported = module.exports;
    return 'OK';
  },
  handleRequest: ({ handler, ...call }: { handler: string; origin: string; request: unknown }) => {
    // Own exports only: a handler named `constructor` must not reach an inherited function.
    const handle = exported && Object.hasOwn(exported, handler) ? exported[handler] : undefined;
    if (typeof handle === 'function') return (handle as Handler)(call);
    throw Object.assign(new Error(`The Moxel has no handler "${handler}".`), { code: METHOD_NOT_FOUND });
  },
};

/**
 * Answers every command exactly once under its `id`, with a result or an error, and runs the
 * synchronous and asynchronous handlers alike.
 */
async function obey({ id, method, params }: Command): Promise<void> {
  try {
    const run = Object.hasOwn(commands, method) ? commands[method] : undefined;
    if (!run) throw new Error(`The sandbox has no command "${method}"`);
    // A handler that returns nothing gives null, since JSON would drop an undefined `result` from
    // the answer.
    const result = (await run(params as never)) ?? null;
    // Serialise the result here, so that a failure counts as the Moxel's error.
    send('command', { jsonrpc: '2.0', id, result: parse(stringify(result) ?? 'null') });
  } catch (error) {
    send('command', { jsonrpc: '2.0', id, error: describe(error) });
  }
}

/** The error object comes from the Moxel: reading it runs the Moxel's code, which may throw again. */
function describe(error: unknown): Failure {
  try {
    // A Moxel can throw null or a plain text. `throw 'no'` has no `message`, so the text itself
    // becomes the message, with the internal error code.
    const { code, message, data } = (error ?? {}) as Partial<Failure>;
    return {
      code: Number.isSafeInteger(code) ? Number(code) : INTERNAL_ERROR,
      message: `${message ?? error}`.slice(0, LONGEST_MESSAGE),
      data: data === undefined ? undefined : parse(stringify(data)),
    };
  } catch {
    return { code: INTERNAL_ERROR, message: 'The Moxel has failed.' };
  }
}

/**
 * Has no `id`, because no command is waiting for it: the error came from code that outlived its
 * request, such as a timer.
 */
const report = (error: unknown) =>
  send('command', { jsonrpc: '2.0', method: 'unhandledError', params: describe(error) });
addEventListener('unhandledrejection', (event) => report(event.reason));
addEventListener('error', (event) => report(event.error));

addEventListener('message', (event) => {
  if (typeof event.data !== 'string') return page.hear(event.data);
  const { name, data } = parse(event.data);
  if (name === 'command') void obey(data);
  else providers[data.name as keyof typeof providers]?.hear(data.data);
});

nameTargets();
// A blob URL could bypass the later checks of what may be loaded.
Object.assign(URL, { createObjectURL: undefined });
// Freezes the shared built-ins, so that a Moxel cannot change those that this code uses. Commands
// are handled in later events, so no Moxel runs before this.
lockdown({
  // Some libraries assign to names that already exist on their prototypes.
  overrideTaming: 'severe',
  localeTaming: 'unsafe',
  consoleTaming: 'unsafe',
  domainTaming: 'unsafe',
  errorTrapping: 'none',
  unhandledRejectionTrapping: 'none',
  reporting: 'none',
});
// The first message tells the wallet that the page is ready. Its content is ignored.
post('ready');
