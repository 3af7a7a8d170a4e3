import { Engine } from '~/core/Engine';
import { PerpsConnectionManager } from '~/core/Perps';

/** Ends the running wallet, if there is one. The line of perps is kept outside of it: the next one would take it for its own. */
export async function endEngine(): Promise<void> {
  await PerpsConnectionManager.abandon();
  await Engine.destroyEngine();
}
