/*
 * Builds a signer for each of three chains from one shared factory. A signer sends a JSON-RPC
 * request to the wallet moxel of its chain, with `ORIGIN_NEMBRA` as the origin, and resolves with
 * what the moxel answers. Failures are logged under the chain's name and then rethrown, so callers
 * must handle the rejection.
 */
import { WalletMoxelMethod } from '@nembra/keyring-records';
import { HandlerType } from '@nembra/moxel-utils';
import { ORIGIN_NEMBRA } from '@nembra/primitives';
import { BITCOIN_WALLET_MOXEL_ID, SOLANA_WALLET_MOXEL_ID, TRON_WALLET_MOXEL_ID } from '~/constants/preinstalledMoxels';
import { EngineHolder } from '~/core/Engine/holder';
import { handleMoxelRequest } from '~/core/Moxels';
import { AppLogger } from '~/util/logger';

/** Each function signs only the text for rewards, without asking the user. `message` is that text in Base64. */
export const signSolanaRewardsMessage = createSigner(SOLANA_WALLET_MOXEL_ID, 'Solana');
export const signBitcoinRewardsMessage = createSigner(BITCOIN_WALLET_MOXEL_ID, 'Bitcoin');
export const signTronRewardsMessage = createSigner(TRON_WALLET_MOXEL_ID, 'Tron');

/**
 * Hoisted, so the constants above can call it while the module loads. The engine's messenger is
 * read later, when a signer runs.
 */
function createSigner(moxelId: string, chain: string) {
  return async (accountId: string, message: string): Promise<{ signature: string }> => {
    try {
      const answer = await handleMoxelRequest(EngineHolder.controllerMessenger, {
        moxelId,
        origin: ORIGIN_NEMBRA,
        handler: HandlerType.OnClientRequest,
        request: {
          jsonrpc: '2.0',
          id: Date.now(),
          method: WalletMoxelMethod.SignRewardsMessage,
          params: { accountId, message },
        },
      });
      return answer as { signature: string };
    } catch (error) {
      // A thrown value need not be an Error; anything else is turned into text for the log.
      AppLogger.log(`Error signing ${chain} rewards message:`, error instanceof Error ? error.message : `${error}`);
      throw error;
    }
  };
}
