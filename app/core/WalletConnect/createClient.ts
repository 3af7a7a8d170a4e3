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
/** Sets the wallet's core apart from that of a dapp in the same program. */
const STORAGE_PREFIX = 'wallet';

/** The library and its network start here, and nowhere before. */
export async function createClient(store: SecretStore): Promise<WalletClient> {
  const { WalletKit } = await import('@reown/walletkit');
  const core = await initCore(buildSettings.walletConnectProjectId, store);
  return WalletKit.init({
    core,
    metadata: { ...METADATA, icons: [...METADATA.icons] },
    // A message that is delivered again after its answer would hold up the queue until it expires. The sessions let each
    // request through once by themselves.
    signConfig: { disableRequestQueue: true },
  });
}

export async function initCore(projectId: string, store: SecretStore) {
  const { Core } = await import('@walletconnect/core');
  // The library hands out the core that it made before, with the keys of a wallet that has been erased since.
  const name = `_walletConnectCore_${STORAGE_PREFIX}`;
  for (const property of [name, `${name}_count`]) Reflect.deleteProperty(globalThis, property);
  const core = new Core({
    projectId,
    relayUrl: buildSettings.walletConnectRelayUrl,
    storage: store,
    customStoragePrefix: STORAGE_PREFIX,
    telemetryEnabled: false,
    // It would write keys of pairings.
    logger: 'silent',
  });
  // Without telemetry the library would still tell its maker of every start, and ask it about every message. The wallet
  // takes a dapp's name for a claim, whatever the answer.
  core.eventClient.init = async () => {};
  Object.assign(core.verify, { resolve: async () => undefined });
  return core;
}
