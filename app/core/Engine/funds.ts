import { ReduxService } from '~/core/redux/ReduxService';
import { selectHasFunds } from '~/selectors/funds';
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
  return ReduxService.hasStore && selectHasFunds(ReduxService.store.getState());
}
