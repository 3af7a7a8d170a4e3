/*
 * Builds the NFT controller and the detection controller that feeds it. Detection reaches the NFT
 * controller through direct callbacks, not through the messenger: it adds what it finds and reads
 * the current NFT state that way. This makes the order matter, since the NFT controller has to be
 * available when detection is initialised. The NFT controller keeps a persisted slice, while
 * detection returns null for both state keys.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import {
  NftController,
  type NftControllerMessenger,
  NftDetectionController,
  type NftDetectionControllerMessenger,
} from '@nembra/nft-controller';
import { buildSettings } from '~/platform/build-settings';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const nftController: MessengerClient<NftController, NftControllerMessenger> = {
  getMessenger: getNftControllerMessenger,
  init: nftControllerInit,
};

export const nftDetectionController: MessengerClient<NftDetectionController, NftDetectionControllerMessenger> = {
  getMessenger: getNftDetectionControllerMessenger,
  init: nftDetectionControllerInit,
};

export function getNftControllerMessenger(parent: RootMessenger): NftControllerMessenger {
  const messenger: NftControllerMessenger = new Messenger({ namespace: 'NftController', parent });
  parent.delegate({
    messenger,
    actions: [
      'AccountsController:getSelectedAccount',
      'AssetsContractController:getERC721AssetName',
      'AssetsContractController:getERC721AssetSymbol',
      'AssetsContractController:getERC721TokenURI',
      'AssetsContractController:getERC1155TokenURI',
      'AssetsContractController:getNftHoldings',
      'AssetsContractController:getTokenStandardAndDetails',
      'NetworkController:findNetworkClientIdByChainId',
      'NetworkController:getNetworkClientById',
      'PhishingController:bulkScanUrls',
    ],
    events: ['PreferencesController:stateChange', 'TransactionController:transactionConfirmed'],
  });
  return messenger;
}

export function getNftDetectionControllerMessenger(parent: RootMessenger): NftDetectionControllerMessenger {
  const messenger: NftDetectionControllerMessenger = new Messenger({ namespace: 'NftDetectionController', parent });
  parent.delegate({ messenger, actions: ['AccountsController:getSelectedAccount', 'PreferencesController:getState'] });
  return messenger;
}

export function nftControllerInit({ controllerMessenger, persistedState }: InitRequest<NftControllerMessenger>) {
  // The starting display and IPFS settings come from the stored preferences. Without stored
  // preferences the empty object makes all three undefined, and the constructor decides what that
  // means. These are one-time values; the delegated PreferencesController:stateChange event is the
  // route for later changes.
  const { displayNftMedia, isIpfsGatewayEnabled, ipfsGateway } = persistedState.PreferencesController ?? {};
  const controller = new NftController({
    messenger: controllerMessenger,
    state: persistedState.NftController,
    displayNftMedia,
    isIpfsGatewayEnabled,
    ipfsGateway,
    defaultIpfsGateway: buildSettings.ipfsGatewayUrl,
  });
  return { controller };
}

export function nftDetectionControllerInit({
  controllerMessenger,
  getMessengerClient,
  getState,
}: InitRequest<NftDetectionControllerMessenger>) {
  // Fetched once and kept by the callbacks below, so NftController must already be registered
  // under this name.
  const nfts = getMessengerClient('NftController');
  const controller = new NftDetectionController({
    messenger: controllerMessenger,
    disabled: false,
    // Evaluated at each call, so turning basic functionality off or on takes effect without
    // rebuilding the controller. The disabled option, by contrast, is fixed at false.
    isServiceAllowed: () => selectBasicFunctionalityEnabled(getState()),
    // Called as a method on nfts so that addNfts keeps its this; passing nfts.addNfts bare would
    // lose it.
    addNfts: (found, userAddress) => nfts.addNfts(found, userAddress),
    // Reads the state property at each call. Passing nfts.state itself would pin detection to the
    // state as it was at construction.
    getNftState: () => nfts.state,
    apiUrl: buildSettings.nftsUrl,
  });
  return { controller, persistedStateKey: null, memStateKey: null };
}
