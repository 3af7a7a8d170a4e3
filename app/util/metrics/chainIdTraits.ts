import { isCaipChainId } from '@nembra/primitives';
import { ReduxService } from '~/core/redux/ReduxService';
import { UserProfileProperty } from './userProfile';

type Configurations = Record<string, { chainId?: string }> | undefined;
export type ChainIdListTrait = { [UserProfileProperty.CHAIN_IDS]: string[] };

/** The CAIP-2 ids of all configured networks, EVM networks first. */
export function getConfiguredCaipChainIds(): string[] {
  const backgroundState = ReduxService.store.getState().engine?.backgroundState as
    | {
        NetworkController?: { networkConfigurationsByChainId?: Configurations };
        MultichainNetworkController?: { multichainNetworkConfigurationsByChainId?: Configurations };
      }
    | undefined;
  const configurations = {
    ...backgroundState?.NetworkController?.networkConfigurationsByChainId,
    ...backgroundState?.MultichainNetworkController?.multichainNetworkConfigurationsByChainId,
  };
  return Object.values(configurations).flatMap(({ chainId }) => (chainId ? [toCaip(chainId)] : []));
}

/** The list of chain ids, as a user trait, after a network has been added. */
export function addItemToChainIdList(chainId: string): ChainIdListTrait {
  return { [UserProfileProperty.CHAIN_IDS]: [...getConfiguredCaipChainIds(), toCaip(chainId)] };
}

/** The list of chain ids, as a user trait, after a network has been removed. */
export function removeItemFromChainIdList(chainId: string): ChainIdListTrait {
  const removedId = toCaip(chainId);
  return { [UserProfileProperty.CHAIN_IDS]: getConfiguredCaipChainIds().filter((id) => id !== removedId) };
}

function toCaip(chainId: string): string {
  if (isCaipChainId(chainId)) return chainId;
  return `eip155:${/^0x[\da-f]+$/i.test(chainId) ? BigInt(chainId) : chainId}`;
}
