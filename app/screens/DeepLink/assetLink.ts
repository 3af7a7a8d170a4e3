import { getHexEvmChainId, isCaipAssetType, isEthAddress, parseCaipAssetType } from '@nembra/primitives';
import { executeDeeplinkIntent, type LinkHandler } from '~/core/DeeplinkManager';
import { strings } from '~/locales/i18n';
import { showAlert } from '~/util/alert';
import { type LinkedAsset, readAsset } from './readAsset';

/** Opens a token's page by its CAIP-19 id: `asset?assetId=eip155:1/erc20:0x…`. */
export const assetLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.asset'),
  async open({ params: { assetId }, mayStillOpen }) {
    const asset = await findLinkedAsset(assetId);
    if (!mayStillOpen()) return;
    if (!asset) {
      return showAlert({ title: strings('deeplink.asset.title'), message: strings('deeplink.asset.unknown') });
    }
    const params = { ...asset, source: 'deeplink' };
    return executeDeeplinkIntent({ target: { type: 'main-stack', routeName: 'AssetStackFlow', params } });
  },
};

/** Looks up the asset that a link names by its CAIP-19 id. */
export async function findLinkedAsset(assetId: unknown): Promise<LinkedAsset | undefined> {
  if (!isCaipAssetType(assetId)) return undefined;
  const { chainId, assetNamespace, assetReference } = parseCaipAssetType(assetId);
  const hexChainId = getHexEvmChainId(chainId);
  if (!hexChainId) return undefined;
  if (assetNamespace === 'slip44') return readAsset({ chainId: hexChainId });
  if (assetNamespace !== 'erc20' || !isEthAddress(assetReference)) return undefined;
  return readAsset({ chainId: hexChainId, token: assetReference });
}
