import { EngineHolder } from '~/core/Engine/holder';

/** Returns the chain id of the network that an app uses, or "0x" if there is none. */
export function getSelectedChainId(subject: string): string {
  const { NetworkController, SelectedNetworkController } = EngineHolder.context;
  const id = SelectedNetworkController.getNetworkClientIdForDomain(subject);
  return id ? NetworkController.getNetworkClientById(id).configuration.chainId : '0x';
}
