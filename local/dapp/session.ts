import { createStore, type EIP6963ProviderDetail } from 'mipd';

export type Provider = {
  request(request: { method: string; params?: unknown }): Promise<unknown>;
  on(event: string, listener: (value: never) => void): unknown;
};

/** How long the page waits for a wallet in its own browser. */
const PATIENCE_MS = 1_500;

/** Waits for a wallet that announces itself. If there is none, the page offers to connect one on another device. */
export function findWallet(): Promise<EIP6963ProviderDetail> {
  const store = createStore();
  const elsewhere = byId<HTMLButtonElement>('elsewhere');
  setTimeout(() => {
    elsewhere.hidden = store.getProviders().length > 0;
  }, PATIENCE_MS);
  elsewhere.onclick = () => {
    document.body.append(Object.assign(document.createElement('script'), { type: 'module', src: '/elsewhere.js' }));
  };
  return new Promise((resolve) => {
    const take = () => {
      const [wallet] = store.getProviders();
      if (!wallet) return;
      elsewhere.hidden = true;
      resolve(wallet);
    };
    store.subscribe(take);
    take();
    // A wallet may have announced itself before the page listened: ask again.
    setInterval(() => store.getProviders().length || store.reset(), 500);
  });
}

export const CHAIN_NAMES: Record<number, string> = {
  1: 'Ethereum',
  10: 'Optimism',
  56: 'BNB Smart Chain',
  137: 'Polygon',
  777: 'Harbor Chain',
  8453: 'Base',
  42161: 'Arbitrum',
};

export const shorten = (text: string) => (text.length > 18 ? `${text.slice(0, 6)}…${text.slice(-4)}` : text);

export const byId = <Kind extends HTMLElement = HTMLElement>(id: string) => document.getElementById(id) as Kind;

/** Runs an action with disabled buttons, and shows its result. */
export async function act(title: string, work: () => Promise<{ title: string; detail?: string }>): Promise<void> {
  const buttons = document.querySelectorAll<HTMLButtonElement>('button:enabled');
  show('waiting', `${title}: look at your wallet`);
  for (const button of buttons) button.disabled = true;
  try {
    const { title: done, detail } = await work();
    show('done', done, detail);
  } catch (error) {
    show('failed', title, describeError(error));
  } finally {
    for (const button of buttons) button.disabled = false;
  }
}

export function show(kind: 'waiting' | 'done' | 'failed', title: string, detail = ''): void {
  const outcome = byId('outcome');
  outcome.dataset.kind = kind;
  outcome.replaceChildren(
    Object.assign(document.createElement('strong'), { textContent: title }),
    Object.assign(document.createElement('span'), { textContent: detail }),
  );
}

function describeError(error: unknown): string {
  const { shortMessage, message, code } = error as { shortMessage?: string; message?: string; code?: unknown };
  return `${shortMessage ?? message ?? error}${typeof code === 'number' ? ` (${code})` : ''}`.slice(0, 300);
}
