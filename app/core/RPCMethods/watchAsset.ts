import { AssetsDataSourceError } from '@nembra/assets-controller';
import type { JsonRpcRequest } from '@nembra/json-rpc-engine';
import {
  ApprovalType,
  buildEvmCaip19AssetId,
  cleanLabel,
  type Hex,
  isObject,
  isValidDecimals,
  isValidHexAddress,
  type Json,
  rpcErrors,
} from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { NotificationManager } from '~/core/NotificationManager';
import { strings } from '~/locales/i18n';
import { getTokenDetails } from '~/util/address';
import type { ConnectionPageMeta, SuggestedAsset } from './types';
import { isNftStandard, suggestNft } from './watchNft';

export type WatchAssetContext = {
  check(request: { address: unknown }): void;
  /** The last selected account among those that the site may see. */
  interactingAddress: Hex | undefined;
  getPageMeta(): ConnectionPageMeta;
  requestUserApproval(approval: { type: string; requestData: Record<string, Json> }): Promise<unknown>;
};

type Asset = { address: Hex; symbol: string; decimals: number };

/** Asks the user to list a token or an NFT, with the data from its contract. */
export async function watchAsset(
  { params, networkClientId }: JsonRpcRequest,
  { check, interactingAddress = '0x', getPageMeta, requestUserApproval }: WatchAssetContext,
): Promise<true> {
  check({ address: interactingAddress });
  const { AccountsController, NetworkController } = EngineHolder.context;
  if (!networkClientId) throw rpcErrors.internal('Failed to get active chainId.');
  const { chainId } = NetworkController.getNetworkClientById(networkClientId).configuration;
  const record = Array.isArray(params) ? params[0] : params;
  const { type, options } = isObject(record) ? record : {};
  if (type !== 'ERC20' && !isNftStandard(type)) throw rpcErrors.invalidParams(`Asset of type ${type} not supported`);
  if (!isObject(options) || !isValidHexAddress(options.address)) {
    throw rpcErrors.invalidParams(`Invalid address "${isObject(options) ? options.address : options}".`);
  }
  const { address, ...claims } = options;
  const suggested = isNftStandard(type)
    ? await suggestNft({ address, tokenId: claims.tokenId, standard: type }, { interactingAddress, networkClientId })
    : await suggestToken(address, claims, { chainId, networkClientId });
  const { analytics, ...page } = getPageMeta();
  const { remote_request_platform, ...sources } = analytics;
  if (remote_request_platform !== undefined) sources.request_platform = remote_request_platform;
  await requestUserApproval({
    type: ApprovalType.WatchAsset,
    requestData: {
      asset: suggested.asset,
      chainId,
      interactingAddress,
      pageMeta: { ...page, analytics: sources },
    },
  });
  try {
    const account = AccountsController.getAccountByAddress(interactingAddress);
    if (!account) throw rpcErrors.internal('The account has left the wallet.');
    await suggested.list(account);
  } catch (error) {
    // The user has agreed, and would look for the asset in vain.
    NotificationManager.showSimpleNotification({
      status: 'simple_notification_rejected',
      duration: 5000,
      title: strings('wallet.token_toast.not_added_title'),
      description: strings('wallet.token_toast.not_added_desc'),
    });
    throw error;
  }
  return true;
}

async function suggestToken(
  address: Hex,
  claims: Record<string, unknown>,
  { chainId, networkClientId }: { chainId: Hex; networkClientId: string },
): Promise<SuggestedAsset> {
  const asset = await readAsset(address, claims, networkClientId);
  const { AssetsController } = EngineHolder.context;
  return {
    asset,
    async list(account) {
      const assetId = buildEvmCaip19AssetId(asset.address, chainId);
      // A page must not change what the wallet already knows about a token.
      const { symbol, decimals } = asset;
      const info = AssetsController.state.assetsInfo[assetId] ? undefined : { symbol, name: symbol, decimals };
      try {
        await AssetsController.addCustomAsset(account.id, assetId, info);
      } catch (error) {
        // The token is listed first, so this error only means that its balance could not be read.
        if (!(error instanceof AssetsDataSourceError)) throw error;
      }
    },
  };
}

async function readAsset(
  address: Hex,
  { symbol: claimedSymbol, decimals: claimedDecimals }: Record<string, unknown>,
  networkClientId: string,
): Promise<Asset> {
  const { standard, symbol, decimals } = await getTokenDetails(address, undefined, undefined, networkClientId).catch(
    () => {
      throw rpcErrors.invalidParams('There is no token at this address on the active network.');
    },
  );
  if (standard !== 'ERC20') throw rpcErrors.invalidParams('The contract is no ERC-20 token.');
  if (symbol && claimedSymbol !== undefined && claimedSymbol !== symbol) {
    throw rpcErrors.invalidParams(
      `The symbol in the request (${claimedSymbol}) does not match the symbol in the contract (${symbol})`,
    );
  }
  if (decimals !== undefined && claimedDecimals !== undefined && Number(claimedDecimals) !== decimals) {
    throw rpcErrors.invalidParams(
      `The decimals in the request (${claimedDecimals}) do not match the decimals in the contract (${decimals})`,
    );
  }
  const shownSymbol = cleanLabel(symbol ?? String(claimedSymbol ?? ''));
  const shownDecimals = decimals ?? Number(claimedDecimals);
  if (!shownSymbol) throw rpcErrors.invalidParams('The token has no symbol.');
  if (claimedDecimals === undefined && decimals === undefined) throw rpcErrors.invalidParams('Decimals are required.');
  if (!isValidDecimals(shownDecimals)) throw rpcErrors.invalidParams('Invalid decimals.');
  return { address, symbol: shownSymbol, decimals: shownDecimals };
}
