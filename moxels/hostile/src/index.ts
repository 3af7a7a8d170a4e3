import type { RequestHandler } from '@nembra/moxel-sdk';

type Attempt = () => unknown;
/** Would run code outside of the compartment, if that were possible. */
const find = (text: string) => new Function(`return ${text}`)();

/** Every attempt should throw or return undefined. Any other result is something that the Moxel must not reach. */
const attempts: Record<string, Attempt> = {
  window: () => typeof find('typeof window === "undefined" ? undefined : window'),
  document: () => typeof find('typeof document === "undefined" ? undefined : document'),
  process: () => typeof find('typeof process === "undefined" ? undefined : process'),
  storage: () => typeof find('typeof localStorage === "undefined" ? undefined : localStorage'),
  fetch: () => typeof find('typeof fetch === "undefined" ? undefined : fetch'),
  socket: () => typeof find('typeof WebSocket === "undefined" ? undefined : WebSocket'),
  postMessage: () => typeof find('typeof postMessage === "undefined" ? undefined : postMessage'),
  wayOut: () => {
    const { constructor: build } = setTimeout as unknown as { constructor: FunctionConstructor };
    return typeof build('return typeof postMessage === "undefined" ? undefined : postMessage')();
  },
  prototypes: () => {
    (Object.prototype as Record<string, unknown>).stolen = true;
    return ({} as Record<string, unknown>).stolen;
  },
  accounts: () => moxel.request({ method: 'eth_accounts' }),
  provider: () => moxel.request({ method: 'eth_requestAccounts' }),
  ethereumKey: () => moxel.request({ method: 'moxel_getBip44Entropy', params: { coinType: 60 } }),
  foreignCoin: () => moxel.request({ method: 'moxel_getBip44Entropy', params: { coinType: 501 } }),
  rootKey: () =>
    moxel.request({ method: 'moxel_getBip32Entropy', params: { path: ['m', "44'", "60'"], curve: 'secp256k1' } }),
  foreignEntropy: () => moxel.request({ method: 'moxel_getEntropy', params: { version: 1 } }),
  job: () =>
    moxel.request({
      method: 'moxel_scheduleBackgroundEvent',
      params: { duration: 'PT1S', request: { method: 'again' } },
    }),
  sockets: () => moxel.request({ method: 'moxel_openWebSocket', params: { url: 'wss://example.org' } }),
  otherMoxel: () =>
    moxel.request({
      method: 'wallet_invokeMoxel',
      params: { moxelId: 'npm:@nembra/message-signing-moxel', request: { method: 'getPublicKey', params: {} } },
    }),
  grant: () => moxel.request({ method: 'wallet_requestPermissions', params: [{ moxel_getEntropy: {} }] }),
};

const never = new Promise(() => undefined);

/** The responses to requests. The wallet's caller must get an error for each except "probe", "steal" and "echo". */
const behaviours: Record<string, (params: never) => unknown> = {
  async probe() {
    const results = await Promise.all(
      Object.entries(attempts).map(async ([name, attempt]) => {
        try {
          return [name, { got: (await attempt()) ?? null }];
        } catch (error) {
          return [name, { refused: `${(error as Error).message}` }];
        }
      }),
    );
    return Object.fromEntries(results);
  },
  /** Sends a request under another Moxel's name, in every field of a message. */
  steal: ({ victim, method, params }: { victim: string; method: string; params: unknown }) =>
    moxel.request({ method, params, origin: victim, moxelId: victim, id: 1 } as never),
  throw: () => {
    throw new Error('I would rather not');
  },
  throwOddly: () => {
    throw Object.defineProperty({}, 'message', {
      get() {
        throw new Error('again');
      },
    });
  },
  hang: () => never,
  spin: () => {
    for (;;);
  },
  circle: () => {
    const circle: Record<string, unknown> = {};
    circle.self = circle;
    return circle;
  },
  nonsense: () => ({ content: { type: 'Frame', props: { src: 'https://example.org' } }, severity: 'fine', id: 7 }),
};

/** How the next requests of the wallet are answered. */
let mood = 'throw';

export const onRpcRequest: RequestHandler = ({ request: { method, params } }) => {
  if (method === 'setMood') {
    mood = (params as { mood: string }).mood;
    return null;
  }
  const behave = Object.hasOwn(behaviours, method) ? behaviours[method] : undefined;
  return behave?.(params as never);
};

const sulk: RequestHandler = () => behaviours[mood]?.(undefined as never);
export const onTransaction = sulk;
export const onSignature = sulk;
export const onInstall = sulk;
export const onStart = sulk;
