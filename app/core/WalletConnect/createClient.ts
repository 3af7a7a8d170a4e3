import type { WalletKit, WalletKitTypes } from '@reown/walletkit';
import { BuildConstants } from '~/constants/BuildConstants';
import type { SecretStore } from '~/core/RemoteConnections';
import { buildSettings } from '~/platform/build-settings';

export type WalletClient = InstanceType<typeof WalletKit>;
export type SessionRecord = ReturnType<WalletClient['getActiveSessions']>[string];
export type SessionRequestEvent = WalletKitTypes.SessionRequest;
export type SessionProposalEvent = WalletKitTypes.SessionProposal;
export type Namespaces = SessionRecord['namespaces'];

const { METADATA } = BuildConstants.WALLET_CONNECT;
/** Separates the wallet's data from those of a dapp in the same program, as in tests. */
const STORAGE_PREFIX = 'wallet';

/** Creates the client. Only this loads the library and opens its connection. */
export async function createClient(store: SecretStore): Promise<WalletClient> {
  const { WalletKit } = await import('@reown/walletkit');
  const core = await initCore(buildSettings.walletConnectProjectId, store);
  return WalletKit.init({
    core,
    metadata: { ...METADATA, icons: [...METADATA.icons] },
    // With the library's queue, a message that is delivered again after its answer would block all others until it
    // expires. The sessions let each request through only once themselves.
    signConfig: { disableRequestQueue: true },
  });
}

export async function initCore(projectId: string, store: SecretStore) {
  const { Core } = await import('@walletconnect/core');
  // The library would reuse its earlier core, with the keys of a wallet that may have been erased.
  const name = `_walletConnectCore_${STORAGE_PREFIX}`;
  for (const property of [name, `${name}_count`]) Reflect.deleteProperty(globalThis, property);
  const core = new Core({
    projectId,
    relayUrl: buildSettings.walletConnectRelayUrl,
    storage: store,
    customStoragePrefix: STORAGE_PREFIX,
    telemetryEnabled: false,
    // The log would contain the keys of pairings.
    logger: 'silent',
  });
  // Even without telemetry, the library reports every start to its maker, and asks it about every message. The wallet
  // treats a dapp's name as unverified anyway.
  core.eventClient.init = async () => {};
  Object.assign(core.verify, { resolve: async () => undefined });
  return core;
}
