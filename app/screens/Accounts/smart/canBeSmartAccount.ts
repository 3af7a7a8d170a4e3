import type { InternalAccount } from '@nembra/primitives';
import { getEIP7702ChainsOfFlags, KEYRING_TYPES_SUPPORTING_7702 } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';

/** Whether the account's keyring can sign the upgrade and one of the wallet's networks supports it. */
export function canBeSmartAccount({ metadata }: InternalAccount): boolean {
  return KEYRING_TYPES_SUPPORTING_7702.includes(metadata.keyring.type) && getSmartAccountChains().length > 0;
}

export function getSmartAccountChains() {
  const { NetworkController, RemoteFeatureFlagController } = EngineHolder.context;
  return getEIP7702ChainsOfFlags(RemoteFeatureFlagController.state.remoteFeatureFlags).filter((chainId) =>
    NetworkController.getNetworkConfigurationByChainId(chainId),
  );
}
