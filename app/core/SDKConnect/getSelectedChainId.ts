import { EngineHolder } from '~/core/Engine/holder';

/** The network on which an app works, "0x" without one. */
export function getSelectedChainId(subject: string): string {
  const { NetworkController, SelectedNetworkController } = EngineHolder.context;
  const id = SelectedNetworkController.getNetworkClientIdForDomain(subject);
  return id ? NetworkController.getNetworkClientById(id).configuration.chainId : '0x';
}
