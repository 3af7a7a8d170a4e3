import { HandlerType, type MoxelControllerActions, type MoxelRpcRequest } from '@nembra/moxel-utils';
import { ORIGIN_NEMBRA } from '@nembra/primitives';
import {
  BITCOIN_WALLET_MOXEL_ID,
  SOLANA_WALLET_MOXEL_ID,
  STELLAR_WALLET_MOXEL_ID,
  TRON_WALLET_MOXEL_ID,
} from '~/constants/preinstalledMoxels';
import { EngineHolder } from '~/core/Engine/holder';

type MoxelCaller = {
  call(
    type: 'MoxelController:handleRequest',
    request: MoxelRpcRequest,
  ): ReturnType<Extract<MoxelControllerActions, { type: 'MoxelController:handleRequest' }>['handler']>;
};

/** Calls a Moxel, and returns its answer or throws its error unchanged. */
export function handleMoxelRequest(messenger: MoxelCaller, request: MoxelRpcRequest): Promise<unknown> {
  return messenger.call('MoxelController:handleRequest', request);
}

export const BITCOIN_WALLET_NAME = 'Bitcoin';
export const SOLANA_WALLET_NAME = 'Solana';
export const TRON_WALLET_NAME = 'Tron';
export const STELLAR_WALLET_NAME = 'Stellar';

/** Sends the requests of a `KeyringClient` to one of the Moxels that ship with the wallet. */
abstract class WalletMoxelSender {
  protected abstract readonly moxelId: string;

  send(request: MoxelRpcRequest['request']): Promise<unknown> {
    return handleMoxelRequest(EngineHolder.controllerMessenger, {
      origin: ORIGIN_NEMBRA,
      moxelId: this.moxelId,
      handler: HandlerType.OnKeyringRequest,
      request,
    });
  }
}

export class BitcoinWalletMoxelSender extends WalletMoxelSender {
  protected readonly moxelId = BITCOIN_WALLET_MOXEL_ID;
}

export class SolanaWalletMoxelSender extends WalletMoxelSender {
  protected readonly moxelId = SOLANA_WALLET_MOXEL_ID;
}

export class TronWalletMoxelSender extends WalletMoxelSender {
  protected readonly moxelId = TRON_WALLET_MOXEL_ID;
}

export class StellarWalletMoxelSender extends WalletMoxelSender {
  protected readonly moxelId = STELLAR_WALLET_MOXEL_ID;
}
