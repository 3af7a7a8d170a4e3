import { findReceivedTokens } from '@nembra/activity-formatting';
import { HYPERLIQUID_ASSET_CONFIGS, type PerpsWithdrawalRequest } from '@nembra/perps-controller';
import { buildEvmCaip19AssetId } from '@nembra/primitives';
import { TransactionType } from '@nembra/transaction-controller';
import type { Engine } from '../Engine';
import { listReceivedToken } from './listReceivedToken';

const WITHDRAWALS: readonly unknown[] = [TransactionType.lendingWithdraw, TransactionType.predictWithdraw];

type Requests = readonly PerpsWithdrawalRequest[];

/** Lists the tokens in which users take their money back. The wallet may not have had them before. */
export function followWithdrawals({ context, controllerMessenger }: Engine): void {
  controllerMessenger.subscribe(
    'TransactionController:transactionConfirmed',
    ({ chainId, txParams: { from: address }, txReceipt, type }) => {
      if (!WITHDRAWALS.includes(type)) return;
      for (const { address: token } of findReceivedTokens(txReceipt?.logs, address))
        void listReceivedToken(context, { address, assetId: buildEvmCaip19AssetId(token, chainId) });
    },
  );
  // The exchange pays out by itself, so the wallet has no transaction for it.
  controllerMessenger.subscribe(
    'PerpsController:stateChange',
    (requests: Requests, previous: Requests = []) => {
      for (const { accountAddress: address, id, network = 'mainnet' } of requests) {
        const assetId = HYPERLIQUID_ASSET_CONFIGS.usdc?.[network];
        if (!address || !assetId || previous.some((known) => known.id === id)) continue;
        void listReceivedToken(context, { address, assetId });
      }
    },
    ({ withdrawalRequests }) => withdrawalRequests,
  );
}
