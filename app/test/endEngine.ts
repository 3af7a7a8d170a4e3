import { Engine } from '~/core/Engine';
import { PerpsConnectionManager } from '~/core/Perps';

/**
 * Stops the Engine if it is running. Also drops the connection of perps, which is stored outside of the Engine and
 * would be reused by the next wallet.
 */
export async function endEngine(): Promise<void> {
  await PerpsConnectionManager.abandon();
  await Engine.destroyEngine();
}
