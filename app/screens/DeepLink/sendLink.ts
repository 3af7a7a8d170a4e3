import { CHAIN_IDS, fromTokenMinimalUnit, type Hex } from '@nembra/primitives';
import { executeDeeplinkIntent, type LinkHandler, type OpenedLink } from '~/core/DeeplinkManager';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import {
  ChainType,
  handleSendPageNavigation,
  InitSendLocation,
  type SendParams,
  selectNetworkName,
} from '~/screens/Send';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { showAlert } from '~/util/alert';
import { readAsset } from './readAsset';
import { PaymentLinkError, type PaymentRequest, readPaymentLink } from './readPaymentLink';

/** Fills in a payment. It goes on through Send and its confirmation like any other. */
export const sendLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.send'),
  async open({ actionPath, params, postpone }) {
    const isEmpty = /^\/*(\?|$)/.test(actionPath);
    const request = isEmpty ? undefined : read({ actionPath, params });
    if (request === 'refused') return;
    const payment = request && (await prepare(request));
    if (payment === 'refused') return;
    // The network may have taken its time.
    if (!EngineHolder.isUnlocked) return postpone();
    handleSendPageNavigation(
      (routeName, routeParams) =>
        void executeDeeplinkIntent({ target: { type: 'main-stack', routeName, params: routeParams as object } }),
      { location: InitSendLocation.Deeplink, ...payment },
    );
  },
};

function read({ actionPath, params }: Pick<OpenedLink, 'actionPath' | 'params'>): PaymentRequest | 'refused' {
  try {
    return readPaymentLink(actionPath, params);
  } catch (error) {
    return refuse(strings(`deeplink.payment.${error instanceof PaymentLinkError ? error.code : 'unreadable'}`));
  }
}

async function prepare(request: PaymentRequest): Promise<Omit<SendParams, 'location'> | 'refused'> {
  const { recipient, chainId: requestedChainId, token, units } = request;
  const predefinedRecipient = { address: recipient, chainType: ChainType.EVM, requestedChainId };
  const state = ReduxService.store.getState();
  const hasNetwork = (id: Hex) => Object.hasOwn(selectEvmNetworkConfigurationsByChainId(state), id);
  // Of a link without a network most are meant for this one, and a payment there is not lost on an exchange.
  const chainId = requestedChainId ?? CHAIN_IDS.MAINNET;
  if (!hasNetwork(chainId)) {
    return refuse(strings('deeplink.payment.unknown_network', { network: selectNetworkName(state, chainId) }));
  }
  // Such a link is an address in other clothes: the user says what is sent.
  if (!token && units === undefined) return { predefinedRecipient };
  const asset = await readAsset({ chainId, token });
  if (!asset) return refuse(strings('deeplink.payment.unknown_token'));
  const hasAmount = units !== undefined && units !== '0';
  const amount = hasAmount ? fromTokenMinimalUnit(BigInt(units), asset.decimals) : undefined;
  return { asset, predefinedRecipient, amount };
}

function refuse(message: string): 'refused' {
  showAlert({ title: strings('deeplink.payment.title'), message });
  return 'refused';
}
