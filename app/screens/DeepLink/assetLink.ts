import { getHexEvmChainId, isCaipAssetType, isEthAddress, parseCaipAssetType } from '@nembra/primitives';
import { readTokenAsset } from '~/components/UI/TokenSecurity';
import { executeDeeplinkIntent, type LinkHandler } from '~/core/DeeplinkManager';
import { strings } from '~/locales/i18n';
import { showAlert } from '~/util/alert';
import { getAssetNavigationParams } from '~/util/assets';
import { tellWhileWaiting } from '~/util/tellWhileWaiting';
import { type LinkedAsset, readAsset } from './readAsset';

/** Opens a token's page by its CAIP-19 id: `asset?assetId=eip155:1/erc20:0x…`. */
export const assetLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.asset'),
  async open({ params: { assetId }, mayStillOpen }) {
    const asset = (await findLinkedAsset(assetId)) ?? (await findListedAsset(assetId));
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

/** For chains that the wallet cannot read, such as Bitcoin, or a network that the user has not added. */
async function findListedAsset(assetId: unknown) {
  if (!isCaipAssetType(assetId)) return undefined;
  const asking = readTokenAsset(assetId).catch(() => null);
  const listed = await tellWhileWaiting(asking, strings('deeplink.waiting'));
  if (!listed) return undefined;
  const { symbol, name = symbol, decimals } = listed;
  return getAssetNavigationParams({ assetId: listed.assetId, symbol, name, decimals }, 'deeplink');
}
