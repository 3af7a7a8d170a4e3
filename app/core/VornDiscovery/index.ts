/*
 * Finds which of the programme's tokens the selected account holds, and adds them to the wallet's
 * asset list. The public config gives the candidates, whose symbols and prices are stored first;
 * the chain then confirms balances and decimals, and the AssetsController takes the tokens that
 * pass. Because the user can lock the wallet, switch accounts or turn off basic functionality
 * during a request, these conditions are read again after waits.
 */
import { type CaipAssetType, type Hex, normalizeAssetId, toAssetId, toEvmCaipChainId } from '@nembra/primitives';
import {
  getVornSettlementSymbol,
  getVornWalletTokenPriceUsd,
  type VornPaymentAsset,
  type VornPublicConfig,
} from '@nembra/vorn-protocol';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { requireVornNetworkClient } from '~/core/VornNetwork';
import { vornTokenLogos } from '~/images/vorn';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { getVornPublicConfig } from '~/util/vorn';
import { readTokenDecimals, readVornTokenBalances } from '~/util/vorn/transactions';
import { storeVornWalletTokens } from '~/util/vorn/wallet-tokens';

type ProgrammeToken = { assetId: CaipAssetType; address: Hex; symbol: string; decimals: number; priceUsd?: number };

/** Lists the programme's tokens that the selected account holds. Makes no request while the wallet is locked. */
export async function discoverVornTokens(): Promise<void> {
  const getAccount = () => selectSelectedAccountGroupEvmInternalAccount(ReduxService.store.getState());
  const mayAsk = () => EngineHolder.isUnlocked && selectBasicFunctionalityEnabled(ReduxService.store.getState());
  const account = getAccount();
  if (!account || !mayAsk()) return;
  const config = await getVornPublicConfig();
  const tokens = listTokens(config);
  storeVornWalletTokens(
    Object.fromEntries(tokens.map(({ assetId, symbol, priceUsd }) => [assetId, { symbol, priceUsd }])),
  );

  const { AssetsController, NetworkController } = EngineHolder.context;
  // The config request may have taken a while, hence the second `mayAsk()`. Without the
  // programme's network in the wallet, only the stored symbols and prices remain.
  if (!mayAsk() || !NetworkController.getNetworkConfigurationByChainId(config.chainHex)) return;
  const { provider } = await requireVornNetworkClient(config, true);
  const addresses = tokens.map(({ address }) => address);
  const balances = await readVornTokenBalances(provider, addresses, account.address);
  // With wrong decimals, every amount of the token would be wrong.
  const isAsNamed = async ({ address, decimals }: ProgrammeToken) =>
    Boolean(balances[address.toLowerCase()]) && (await readTokenDecimals(provider, address)) === BigInt(decimals);
  // A zero or absent balance ends the check before the decimals are requested. `Promise.all` keeps
  // the order of `tokens`, so an index below refers to the same token; a single failed read of
  // decimals rejects the whole discovery.
  const areAsNamed = await Promise.all(tokens.map(isAsNamed));
  const held = tokens.filter((_, index) => areAsNamed[index]);
  for (const { assetId, symbol, decimals } of held) {
    // Each addition is awaited, so the account may change between two tokens. Those already added
    // stay.
    if (!mayAsk() || getAccount()?.id !== account.id) return;
    const { assetsBalance, assetPreferences, assetsInfo } = AssetsController.state;
    // Tokens that the user has hidden stay hidden.
    if (assetPreferences[assetId]?.hidden || assetsBalance[account.id]?.[assetId]) continue;
    const info = { symbol, name: symbol, decimals, iconUrl: vornTokenLogos.get(symbol), aggregators: ['VORN'] };
    // Metadata that the controller already has is kept: `info` is passed only for an asset it does
    // not know.
    await AssetsController.addCustomAsset(account.id, assetId, assetsInfo[assetId] ? undefined : info);
  }
  // Some prices are known only to the programme, and may have just arrived.
  const unpriced = held.map(({ assetId }) => assetId).filter((assetId) => !AssetsController.state.assetsPrice[assetId]);
  if (unpriced.length === 0 || !mayAsk()) return;
  const request = { dataTypes: ['price' as const], assetsForPriceUpdate: unpriced, forceUpdate: true };
  await AssetsController.getAssets([account], { ...request, chainIds: [toEvmCaipChainId(config.chainHex)] });
}

function listTokens(config: VornPublicConfig): ProgrammeToken[] {
  const { chainId, chainHex, vornToken, vornDecimals, usdtToken, usdtDecimals, paymentRoutes = [] } = config;
  // The config itself counts as the first route, and a route without payment assets adds nothing.
  const paymentAssets = [config, ...paymentRoutes].flatMap((route): VornPaymentAsset[] => route.paymentAssets ?? []);
  const own = [
    { tokenAddress: vornToken, symbol: 'VORN', decimals: vornDecimals },
    { tokenAddress: usdtToken, symbol: getVornSettlementSymbol(chainId), decimals: usdtDecimals },
  ];
  // Keyed by lower-case address, so a token listed twice appears once. The later entry wins: if a
  // route also lists `usdtToken`, the symbol and decimals from `own` replace the route's.
  const byAddress = new Map(
    [...paymentAssets, ...own].map(({ tokenAddress, symbol, decimals }) => [
      tokenAddress.toLowerCase(),
      { address: tokenAddress, symbol, decimals },
    ]),
  );
  return [...byAddress.values()].flatMap((token) => {
    const assetId = toAssetId(token.address, toEvmCaipChainId(chainHex));
    const priceUsd = getVornWalletTokenPriceUsd({ ...config, paymentAssets }, chainHex, token.address);
    return assetId ? [{ ...token, assetId: normalizeAssetId(assetId), priceUsd }] : [];
  });
}
