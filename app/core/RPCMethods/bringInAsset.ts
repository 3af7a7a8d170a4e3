import { isListedToken } from '@nembra/assets-controller';
import { wait } from '@nembra/controller-host';
import { encodeTokenTransfer } from '@nembra/network-controller';
import { buildEvmCaip19AssetId, type Hex, isSameHex, toEvmCaipChainId } from '@nembra/primitives';
import { isOnItsWay, TransactionType } from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { getGasFeesSponsoredNetworkEnabled } from '~/selectors/featureFlagController/gasFeesSponsored';
import { addTransaction } from '~/util/transaction-controller';
import { getUpToDateProvider } from '~/util/transactions';
import type { AssetRequest, RequiredAsset } from './eip5792';

/** The gas of the smallest transaction. */
const LEAST_GAS = 21_000n;
const LOOK_EVERY_MS = 1_000;
const MOST_LOOKS = 20;

/**
 * Asks the user to pay with another token for what the account lacks of an asset that a site's calls need. Returns
 * false if the wallet does not know the asset or its price.
 */
export async function bringInAsset(
  { address, amount }: RequiredAsset,
  { chainId, from, ...options }: AssetRequest & { origin?: string; actionId?: string },
): Promise<boolean> {
  const { AccountsController, AssetsContractController, AssetsController } = EngineHolder.context;
  const readMissing = async () => {
    // In an older block, money that has just arrived would still be missing.
    await getUpToDateProvider(chainId);
    return BigInt(amount) - (await AssetsContractController.getERC20BalanceOf(address, from, options.networkClientId));
  };
  const account = AccountsController.getAccountByAddress(from);
  const missing = await readMissing().catch(() => undefined);
  if (!account || missing === undefined) return false;
  // Without coins for their network fee the calls could not run, and the user would have paid for nothing. Money that is
  // already on its way must not be paid for twice. In both cases the calls are shown at once, with what is missing.
  if (missing <= 0n || isOnTheWay(address, { chainId, from }) || !(await canPayFee(from, chainId))) return true;

  const assetId = buildEvmCaip19AssetId(address, chainId);
  const isNew = !AssetsController.state.assetsBalance[account.id]?.[assetId];
  if (isNew) {
    await AssetsController.addCustomAsset(account.id, assetId).catch(() => undefined);
    // The account of a site may not be the selected one, whose assets the wallet follows.
    const reading = { chainIds: [toEvmCaipChainId(chainId)], forceUpdate: true };
    await AssetsController.getAssets([account], { ...reading, updateMode: 'merge' }).catch(() => undefined);
  }
  let hasArrived = false;
  try {
    const { assetsInfo, assetsPrice } = AssetsController.state;
    // A token that is on no list may only have the name of the one that the user knows.
    if (!isListedToken(assetsInfo[assetId] ?? {}) || !assetsPrice[assetId]?.price) return false;
    const payment = { from, to: address, data: encodeTokenTransfer(from, missing) };
    const { result } = await addTransaction(payment, { ...options, type: TransactionType.auxiliaryFunds });
    await result;
    hasArrived = true;
    // The node that simulates the calls may be a few blocks behind.
    const isAwaited = async () => (await readMissing().catch(() => 0n)) > 0n;
    for (let looks = 0; looks < MOST_LOOKS && (await isAwaited()); looks++) await wait(LOOK_EVERY_MS);
    return true;
  } finally {
    // A site must not add tokens to the user's list.
    if (isNew && !hasArrived) AssetsController.removeCustomAsset(account.id, assetId);
  }
}

/** Whether the user has already paid to bring in this token, for example before the page was loaded anew. */
const isOnTheWay = (token: Hex, { chainId, from }: Pick<AssetRequest, 'chainId' | 'from'>): boolean =>
  EngineHolder.context.TransactionController.state.transactions.some(
    (one) =>
      one.type === TransactionType.auxiliaryFunds &&
      one.chainId === chainId &&
      isOnItsWay(one.status) &&
      isSameHex(one.txParams.from, from) &&
      isSameHex(one.txParams.to, token),
  );

async function canPayFee(account: Hex, chainId: Hex): Promise<boolean> {
  if (getGasFeesSponsoredNetworkEnabled(ReduxService.store.getState())(chainId)) return true;
  const provider = await getUpToDateProvider(chainId);
  const [coins, price] = await Promise.all([
    provider.request<Hex>({ method: 'eth_getBalance', params: [account, 'latest'] }),
    provider.request<Hex>({ method: 'eth_gasPrice' }),
  ]);
  return BigInt(coins) >= BigInt(price) * LEAST_GAS;
}
