import type { JsonRpcFailure } from '@nembra/json-rpc-engine';
import {
  JS_IFRAME_POST_MESSAGE_TO_PROVIDER,
  JS_POST_MESSAGE_TO_PROVIDER,
  NOTIFICATION_NAMES,
  PAGE_TARGET,
  type ProviderMessage,
} from '@nembra/page-provider';
import type { Hex } from '@nembra/primitives';

/** Sends a bridge's messages to its dapp. */
export type BridgePort = { postMessage(message: ProviderMessage, targetOrigin: string): void };

/** What a port needs of a tab's web view. */
export type PortWindow = { injectScript(script: string, origin: string): void };

/** Sends messages to the page in a web view. */
export class Port implements BridgePort {
  readonly #window: PortWindow | null;
  readonly #isMainFrame: boolean;

  constructor(window: PortWindow | null, isMainFrame: boolean) {
    this.#window = window;
    this.#isMainFrame = isMainFrame;
  }

  postMessage(message: ProviderMessage, targetOrigin: string): void {
    // Any page that has loaded meanwhile would receive the message.
    if (targetOrigin === '*') return;
    const createScript = this.#isMainFrame ? JS_POST_MESSAGE_TO_PROVIDER : JS_IFRAME_POST_MESSAGE_TO_PROVIDER;
    this.#window?.injectScript(createScript({ ...message, target: PAGE_TARGET }, targetOrigin), targetOrigin);
  }
}

export type WalletConnectRequestActions = {
  approveRequest?(answer: { id: string; result: unknown }): unknown;
  rejectRequest?(answer: { id: string; error: JsonRpcFailure }): unknown;
  updateSession?(session: { chainId: number; accounts: string[] }): unknown;
};

/** The messages of a bridge, as a port reads them. */
type BridgeData = { id?: unknown; method?: string; params?: unknown; result?: unknown; error?: JsonRpcFailure };

/** Passes messages on to the actions of a WalletConnect session. */
export class WalletConnectPort implements BridgePort {
  readonly #actions: WalletConnectRequestActions;
  readonly #getAccounts: () => Hex[];
  #lastChainId: number | undefined;

  /** `getAccounts` returns the accounts that the session may see. */
  constructor(actions: WalletConnectRequestActions, getAccounts: () => Hex[]) {
    this.#actions = actions;
    this.#getAccounts = getAccounts;
  }

  postMessage({ data }: ProviderMessage): void {
    try {
      const { id, method, params, result, error } = data as BridgeData;
      const answer = { id: id as string };
      if (method === NOTIFICATION_NAMES.chainChanged) {
        const chainId = Number.parseInt((params as { chainId: string }).chainId, 16);
        if (chainId === this.#lastChainId) return;
        this.#lastChainId = chainId;
        settle(this.#actions.updateSession?.({ chainId, accounts: this.#getAccounts() }));
      } else if (method !== undefined) {
        // WalletConnect sessions have no other events.
      } else if (error) settle(this.#actions.rejectRequest?.({ ...answer, error }));
      else settle(this.#actions.approveRequest?.({ ...answer, result }));
    } catch {
      // An action that fails must not end the bridge.
    }
  }
}

/** Sends messages over the transport of a remote app. */
export class RemotePort implements BridgePort {
  readonly #sendMessage: (message: ProviderMessage) => unknown;

  constructor(sendMessage: (message: ProviderMessage) => unknown) {
    this.#sendMessage = sendMessage;
  }

  postMessage(message: ProviderMessage): void {
    settle(this.#sendMessage(message));
  }
}

function settle(work: unknown): void {
  if (work instanceof Promise) work.catch(() => undefined);
}
