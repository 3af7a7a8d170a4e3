import { AssetsDataSourceError, type CustomAssetInfo } from '@nembra/assets-controller';
import { type CaipAssetType, type CaipChainId, formatChainIdToCaip, toAssetId } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';
import { whenIdle } from '~/util/whenIdle';
import { notifyOfImport, showNetworkOfImport, trackTokenAdded } from '../afterImport';
import type { ImportRecord } from './importRecords';

type FindAccount = (scope: CaipChainId) => { id?: string } | undefined;
type AddCustomAsset = (assetId: CaipAssetType, info: CustomAssetInfo, accountId: string) => Promise<void>;

/** Adds the tokens in parallel, and reports those that were added. Throws when none was. */
export async function importTokens(tokens: readonly ImportRecord[], findAccount: FindAccount): Promise<void> {
  if (tokens.length === 0) return;
  const results = await Promise.allSettled(
    tokens.map((token) => addSingleToken(token, findAccount, handleAddCustomAsset)),
  );
  const failure = results.find((result) => result.status === 'rejected');
  if (failure) AppLogger.error(failure.reason, 'SearchTokenAutoComplete: addCustomAsset failed');
  const added = tokens.filter((_, index) => results[index]?.status === 'fulfilled' && results[index].value);
  if (added.length === 0) throw new Error('No token was added');

  showNetworkOfImport(added.map(({ chainId }) => chainId));
  for (const token of added)
    trackTokenAdded(token, { failure: 'SearchTokenAutocomplete.getTokenAddedAnalyticsParams' });
  whenIdle(() => notifyOfImport({ added: added.length, chosen: tokens.length }));
}

/** Returns whether the token was added. This needs an account on its chain, and an asset id. */
export async function addSingleToken(
  token: ImportRecord,
  findAccount: FindAccount,
  add: AddCustomAsset,
): Promise<boolean> {
  const { address, symbol, name = '', decimals = 0, image: iconUrl, aggregators } = token;
  const chainId = formatChainIdToCaip(token.chainId);
  const accountId = findAccount(chainId)?.id;
  const assetId = toAssetId(address, chainId);
  if (!accountId || !assetId) return false;
  await add(assetId, { symbol, name: name || symbol, decimals, iconUrl, aggregators }, accountId);
  return true;
}

const handleAddCustomAsset: AddCustomAsset = async (assetId, info, accountId) => {
  try {
    await EngineHolder.context.AssetsController.addCustomAsset(accountId, assetId, info);
  } catch (error) {
    // The token has been added; only its balance could not be read yet.
    if (!(error instanceof AssetsDataSourceError)) throw error;
  }
};
