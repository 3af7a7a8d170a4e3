import { CHAIN_IDS, fromTokenMinimalUnit } from '@nembra/primitives';
import { executeDeeplinkIntent, type LinkHandler, type OpenedLink } from '~/core/DeeplinkManager';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import {
  ChainType,
  handleSendPageNavigation,
  InitSendLocation,
  type SendParams,
  selectNameOfAnyNetwork,
} from '~/screens/Send';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { showAlert } from '~/util/alert';
import { readAsset } from './readAsset';
import { PaymentLinkError, type PaymentRequest, readPaymentLink } from './readPaymentLink';

/** Opens Send with the payment's values filled in. The user continues as with any other payment. */
export const sendLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.send'),
  async open({ actionPath, params, mayStillOpen }) {
    const isEmpty = /^\/*(\?|$)/.test(actionPath);
    const payment = isEmpty ? {} : await prepare({ actionPath, params });
    // The lookup may have taken long, and another link may have been opened.
    if (!mayStillOpen()) return;
    if ('refusal' in payment) {
      return showAlert({ title: strings('deeplink.payment.title'), message: payment.refusal });
    }
    handleSendPageNavigation(
      (routeName, routeParams) =>
        void executeDeeplinkIntent({ target: { type: 'main-stack', routeName, params: routeParams as object } }),
      { location: InitSendLocation.Deeplink, ...payment },
    );
  },
};

type Refusal = { refusal: string };

async function prepare(
  link: Pick<OpenedLink, 'actionPath' | 'params'>,
): Promise<Omit<SendParams, 'location'> | Refusal> {
  const request = read(link);
  if ('refusal' in request) return request;
  const { recipient, chainId: requestedChainId, token, units } = request;
  const predefinedRecipient = { address: recipient, chainType: ChainType.EVM, requestedChainId };
  const state = ReduxService.store.getState();
  // Most links without a network mean Ethereum, where a payment to an exchange's address is not lost.
  const chainId = requestedChainId ?? CHAIN_IDS.MAINNET;
  if (!Object.hasOwn(selectEvmNetworkConfigurationsByChainId(state), chainId)) {
    return {
      refusal: strings('deeplink.payment.unknown_network', { network: selectNameOfAnyNetwork(state, chainId) }),
    };
  }
  // Such a link is only an address: the user chooses what to send.
  if (!token && units === undefined) return { predefinedRecipient };
  const asset = await readAsset({ chainId, token });
  if (!asset) return { refusal: strings('deeplink.payment.unknown_token') };
  const hasAmount = units !== undefined && units !== '0';
  const amount = hasAmount ? fromTokenMinimalUnit(BigInt(units), asset.decimals) : undefined;
  return { asset, predefinedRecipient, amount };
}

function read({ actionPath, params }: Pick<OpenedLink, 'actionPath' | 'params'>): PaymentRequest | Refusal {
  try {
    return readPaymentLink(actionPath, params);
  } catch (error) {
    return { refusal: strings(`deeplink.payment.${error instanceof PaymentLinkError ? error.code : 'unreadable'}`) };
  }
}
