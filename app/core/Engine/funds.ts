import { ReduxService } from '~/core/redux/ReduxService';
import { EngineHolder } from './holder';

/** Returns the value of the native coins of all EVM accounts, in the user's currency. */
export function getTotalEvmFiatAccountBalance(): { ethFiat: number } {
  const { assetsBalance, assetsInfo, assetsPrice } = EngineHolder.context.AssetsController.state;
  const values = Object.values(assetsBalance)
    .flatMap((balances) => Object.entries(balances) as [keyof typeof balances, { amount: string }][])
    .filter(([assetId]) => assetId.startsWith('eip155:') && assetsInfo[assetId]?.type === 'native')
    .map(([assetId, { amount }]) => Number(amount) * (assetsPrice[assetId]?.price ?? 0));
  return { ethFiat: values.reduce((sum, value) => sum + value, 0) };
}

/** Whether any account holds anything, with or without a known price. Never fails. */
export function hasFunds(): boolean {
  if (!ReduxService.hasStore) return false;
  const { AssetsController, NftController } = ReduxService.store.getState().engine.backgroundState;
  const hasTokens = Object.values(AssetsController?.assetsBalance ?? {}).some((balances) =>
    Object.values(balances).some(({ amount }) => Number(amount) > 0),
  );
  const lists = Object.values(NftController?.allNfts ?? {}).flatMap((chains) => Object.values(chains));
  return hasTokens || lists.flat().some(({ isCurrentlyOwned }) => isCurrentlyOwned);
}
