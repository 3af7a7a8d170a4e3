import { CHAIN_IDS, type Hex, isHex, isSameHex } from '@nembra/primitives';
import { DELEGATION_PREFIX } from '@nembra/transaction-controller';
import { ReduxService } from '~/core/redux/ReduxService';
import { getPunctuation } from '~/locales/getPunctuation';
import { strings } from '~/locales/i18n';
import { collectConfusables, getConfusablesExplanations } from '~/util/confusables';
import { getUpToDateProvider } from '~/util/transactions';
import { selectNameOfAnyNetwork } from '../selectNameOfAnyNetwork';

export type SendAlert = { key: 'other_network' | 'look_alike' | 'contract'; title: string; message: string };

export type SendRecipient = {
  address: Hex;
  /** The typed name, if the address was looked up. */
  name?: string;
  /** The extension that looked it up. */
  foundBy?: string;
  /** The network that the recipient's payment link requests. */
  requestedChainId?: Hex;
};

/** Warnings about a recipient, to show before the user continues. Rejects if the network does not answer. */
export async function findRecipientAlerts(
  { address, name = '', foundBy, requestedChainId }: SendRecipient,
  chainId: Hex,
): Promise<SendAlert[]> {
  const alerts: SendAlert[] = [];
  if (requestedChainId && !isSameHex(requestedChainId, chainId)) {
    const state = ReduxService.store.getState();
    const networks = {
      requested: selectNameOfAnyNetwork(state, requestedChainId),
      chosen: selectNameOfAnyNetwork(state, chainId),
    };
    const message = strings('send.alert.other_network', networks);
    alerts.push({ key: 'other_network', title: strings('send.alert.other_network_title'), message });
  }
  const explanations = getConfusablesExplanations(collectConfusables(name));
  if (explanations.length > 0) {
    const message = strings('send.alert.look_alike', { name, details: explanations.join(getPunctuation().comma) });
    alerts.push({ key: 'look_alike', title: strings('send.alert.look_alike_title'), message });
  }
  // ENS returns addresses on Ethereum. If the address is a contract there, it may have no owner on other networks.
  const chainIds = new Set<Hex>(name && !foundBy ? [chainId, CHAIN_IDS.MAINNET] : [chainId]);
  const findings = await Promise.all([...chainIds].map((id) => isContract(address, id)));
  if (findings.includes(true)) {
    alerts.push({
      key: 'contract',
      title: strings('send.alert.contract_title'),
      message: strings('send.alert.contract'),
    });
  }
  return alerts;
}

async function isContract(address: Hex, chainId: Hex): Promise<boolean> {
  const provider = await getUpToDateProvider(chainId);
  const code = await provider.request<unknown>({ method: 'eth_getCode', params: [address, 'latest'] });
  if (code === '0x') return false;
  if (!isHex(code)) throw new Error('The node answered with no code');
  // An upgraded standard account has this prefix before the address of its code.
  return !code.startsWith(DELEGATION_PREFIX);
}
