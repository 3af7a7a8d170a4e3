import type { Hex } from '@nembra/primitives';
import { TransactionType } from '@nembra/transaction-controller';
import { QXM_ORIGIN } from '~/constants/origins';
import { TokenStandard } from '~/constants/tokens';
import { EngineHolder } from '~/core/Engine/holder';
import { startScreening } from '~/core/SecurityAlerts';
import { addTransaction } from '~/util/transaction-controller';
import type { SendAsset } from '../types';
import { findLook } from './awaitedPayments';
import { isNativeToken } from './isNativeToken';
import { type Payment, prepareEVMTransaction } from './prepareEVMTransaction';

const TYPE_BY_STANDARD: Partial<Record<TokenStandard, TransactionType>> = {
  [TokenStandard.ERC20]: TransactionType.tokenMethodTransfer,
  [TokenStandard.ERC721]: TransactionType.tokenMethodTransferFrom,
  [TokenStandard.ERC1155]: TransactionType.tokenMethodSafeTransferFrom,
};

/** Builds a transfer, starts its security check, and adds it. Resolves when it waits for the user's confirmation. */
export async function submitEvmTransaction({
  asset,
  chainId,
  ...payment
}: Payment & { asset: SendAsset; chainId: Hex }): Promise<void> {
  const networkClientId = EngineHolder.context.NetworkController.findNetworkClientIdByChainId(chainId);
  const txParams = prepareEVMTransaction(asset, payment);
  const type = isNativeToken(asset) ? TransactionType.simpleSend : asset.standard && TYPE_BY_STANDARD[asset.standard];

  const { securityAlertId } = startScreening(
    { id: 1, jsonrpc: '2.0', method: 'eth_sendTransaction', origin: QXM_ORIGIN, params: [txParams] },
    { chainId, networkClientId, txParams },
  );
  await addTransaction(txParams, {
    origin: QXM_ORIGIN,
    isInternal: true,
    lookAgain: findLook(payment.to),
    networkClientId,
    type,
    securityAlertResponse: { securityAlertId },
  });
}
