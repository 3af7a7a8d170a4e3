import { type InternalAccount, isEvmAccountType } from '@nembra/primitives';
import { ETHERSCAN_HOST } from '~/constants/blockExplorers';
import { ReduxService } from '~/core/redux/ReduxService';
import {
  selectNonEvmNetworkConfigurationsByChainId,
  selectSelectedNonEvmNetworkChainId,
} from '~/selectors/multichainNetworkController';
import { getAddressUrl, getBlockExplorerName, hostnameOf } from '~/util/networks';

type Account = Pick<InternalAccount, 'address' | 'scopes' | 'type'>;

/** Returns the explorer page of an account on the selected network, or on the first network that serves the account. */
export function findBlockExplorerForNonEvmAccount({ address, scopes }: Account): string | undefined {
  const state = ReduxService.store.getState();
  const selected = selectSelectedNonEvmNetworkChainId(state);
  const configured = Object.values(selectNonEvmNetworkConfigurationsByChainId(state));
  const chainId = scopes.includes(selected)
    ? selected
    : configured.find((network) => scopes.includes(network.chainId))?.chainId;
  return chainId && getAddressUrl(address, chainId);
}

export type MultichainBlockExplorer = { url: string; title: string; blockExplorerName: string };

export function getMultichainBlockExplorer(account: Account | undefined): MultichainBlockExplorer | undefined {
  if (!account) return undefined;
  if (isEvmAccountType(account.type)) {
    const name = 'Etherscan (Multichain)';
    const url = `https://${ETHERSCAN_HOST}/address/${account.address}#asset-multichain`;
    return { url, title: name, blockExplorerName: name };
  }
  const url = findBlockExplorerForNonEvmAccount(account);
  const title = url && hostnameOf(url);
  return url && title ? { url, title, blockExplorerName: getBlockExplorerName(url) ?? title } : undefined;
}
