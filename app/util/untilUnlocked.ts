import { wait } from '@nembra/controller-host';
import { SECOND } from '~/constants/time';
import { EngineHolder } from '~/core/Engine/holder';

/** Resolves at once unless the wallet is locked. Before the unlock, nobody would see a message. */
export async function untilUnlocked(): Promise<void> {
  if (EngineHolder.isRunning && !EngineHolder.isUnlocked) {
    await EngineHolder.controllerMessenger.waitUntil('KeyringController:unlock');
    // The lock and login screens drop messages until the store, too, knows of the unlock.
    await wait(SECOND / 2);
  }
}
