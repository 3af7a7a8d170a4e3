import { Bold, Box, Heading, type RequestHandler, Row, Text, Value } from '@nembra/moxel-sdk';
import { everyElement, greetingForm } from './screens';

declare const MOXEL_VERSION: string;

type State = { name?: string; jobs?: number; seen?: string[] };
const ask = <Result>(method: string, params?: unknown) => moxel.request({ method, params }) as Promise<Result>;

const readState = async () => (await ask<State | null>('moxel_manageState', { operation: 'get' })) ?? {};
async function changeState(change: (state: State) => State): Promise<State> {
  const newState = change(await readState());
  await ask('moxel_manageState', { operation: 'update', newState });
  return newState;
}
const note = (event: string) => changeState((state) => ({ ...state, seen: [...(state.seen ?? []), event].slice(-20) }));

/** The methods for dapps. */
const methods: Record<string, (params: never, origin: string) => unknown> = {
  hello: (_params, origin) => `Hello, ${origin}. This is version ${MOXEL_VERSION}.`,
  getState: readState,
  clearState: () => ask('moxel_clearState', {}),
  getStatus: () => ask('moxel_getClientStatus'),
  getLocale: () => ask('moxel_getLocale'),
  getGreeting: () => ask('moxel_getFile', { path: 'files/greeting.txt', encoding: 'utf8' }),
  listPhrases: () => ask('moxel_listEntropySources'),
  /** Only public keys leave the Moxel. */
  getKeys: async () => {
    const [coin, edwards, publicKey] = await Promise.all([
      ask<{ publicKey: string }>('moxel_getBip44Entropy', { coinType: 1 }),
      ask<{ publicKey: string }>('moxel_getBip32Entropy', { path: ['m', "44'", "1'", "0'"], curve: 'ed25519' }),
      ask<string>('moxel_getBip32PublicKey', { path: ['m', "44'", "1'"], curve: 'secp256k1' }),
    ]);
    return { coin: coin.publicKey, edwards: edwards.publicKey, publicKey };
  },
  askName: () => ask('moxel_dialog', { content: greetingForm() }),
  // Here the form answers the dialog, instead of showing a greeting in it.
  readName: () => ask('moxel_dialog', { content: greetingForm(), context: { isQuestion: true } }),
  confirm: () =>
    ask('moxel_dialog', { type: 'confirmation', content: Box({ children: [Heading({ children: 'Shall we?' })] }) }),
  alert: () =>
    ask('moxel_dialog', { type: 'alert', content: Text({ children: ['Something ', Bold({ children: 'happened' })] }) }),
  notify: () => ask('moxel_notify', { message: 'The Sampler says hello.' }),
  notifyInDetail: () =>
    ask('moxel_notify', {
      message: 'The Sampler has more to say.',
      detailedView: { title: 'News of the Sampler', content: Text({ children: 'All is well.' }) },
    }),
  schedule: ({ seconds }: { seconds: number }) =>
    ask('moxel_scheduleBackgroundEvent', { duration: `PT${seconds}S`, request: { method: 'once' } }),
  listEvents: () => ask('moxel_getBackgroundEvents'),
  cancelEvent: ({ id }: { id: string }) => ask('moxel_cancelBackgroundEvent', { id }),
  openSocket: ({ url }: { url: string }) => ask('moxel_openWebSocket', { url }),
  sendToSocket: ({ id, message }: { id: string; message: string }) =>
    ask('moxel_sendWebSocketMessage', { id, message }),
  closeSocket: ({ id }: { id: string }) => ask('moxel_closeWebSocket', { id }),
  listSockets: () => ask('moxel_getWebSockets'),
  fetchText: async ({ url }: { url: string }) => (await fetch(url)).text(),
  getAccounts: () => ethereum.request({ method: 'eth_requestAccounts' }),
  switchTo: ({ chainId }: { chainId: string }) =>
    ethereum.request({ method: 'wallet_switchEthereumChain', params: [{ chainId }] }),
  reportError: () => ask('moxel_trackError', { error: { name: 'Error', message: 'Only an example' } }),
};

export const onRpcRequest: RequestHandler = ({ origin, request: { method, params } }) => {
  const run = Object.hasOwn(methods, method) ? methods[method] : undefined;
  if (!run) throw new Error(`The Sampler has no method "${method}"`);
  return run((params ?? {}) as never, origin);
};

export const onHomePage: RequestHandler = async () => ({ content: everyElement(await readState()) });
export const onSettingsPage: RequestHandler = () => ({ content: greetingForm() });

type FormEvent = {
  id: string;
  event: { type: string; name?: string; value?: Record<string, unknown> };
  context: { isQuestion?: boolean } | null;
};
export const onUserInput: RequestHandler = async ({ request: { params } }) => {
  const { id, event, context } = params as FormEvent;
  if (event.type !== 'FormSubmitEvent' || event.name !== 'greeting') return null;
  const { name } = await changeState((state) => ({ ...state, name: `${event.value?.name ?? ''}` }));
  if (context?.isQuestion) return ask('moxel_resolveInterface', { id, value: name });
  const ui = Box({
    children: [Heading({ children: `Hello, ${name}` }), Text({ children: 'This name is kept encrypted.' })],
  });
  await ask('moxel_updateInterface', { id, ui });
  return null;
};

export const onTransaction: RequestHandler = ({ request: { params } }) => {
  const { transaction, chainId, transactionOrigin } = params as {
    transaction: { to?: string; value?: string };
    chainId: string;
    transactionOrigin: string | null;
  };
  const isToItself = transaction.to?.toLowerCase().endsWith('dead') ?? false;
  const content = Box({
    children: [
      Row({ label: 'Network', children: Text({ children: chainId }) }),
      Row({ label: 'Asked by', children: Value({ value: transactionOrigin ?? 'you' }) }),
    ],
  });
  return isToItself ? { content, severity: 'critical' } : { content };
};
export const onSignature: RequestHandler = ({ request: { params } }) => {
  const { signature } = params as { signature: { signatureMethod: string } };
  return { content: Text({ children: `Signed with ${signature.signatureMethod}` }) };
};

export const onCronjob: RequestHandler = async ({ request: { method } }) => {
  await changeState((state) => ({ ...state, jobs: (state.jobs ?? 0) + 1 }));
  return note(method);
};
export const onInstall: RequestHandler = () => note(`installed ${MOXEL_VERSION}`);
export const onUpdate: RequestHandler = () => note(`updated to ${MOXEL_VERSION}`);
export const onStart: RequestHandler = () => null;
export const onActive: RequestHandler = () => null;
export const onInactive: RequestHandler = () => null;
export const onWebSocketEvent: RequestHandler = ({ request: { params } }) =>
  note(`socket ${(params as { type: string }).type}`);

const NAMES: Record<string, string> = { 'harbor.moxel': '0x70997970C51812dc3A010C7d01b50e0d17dc79C8' };
export const onNameLookup: RequestHandler = ({ request: { params } }) => {
  const { domain } = params as { domain?: string };
  const resolvedAddress = domain && Object.hasOwn(NAMES, domain) ? NAMES[domain] : undefined;
  if (!resolvedAddress) return null;
  return { resolvedAddresses: [{ protocol: 'Sampler', resolvedAddress, domainName: domain }] };
};
