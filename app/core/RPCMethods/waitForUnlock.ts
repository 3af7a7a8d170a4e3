import { rpcErrors } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';

/** Resolves at once if the wallet is unlocked, otherwise after the unlock. Rejects if the connection ends before. */
export async function waitForUnlock(signal: AbortSignal | undefined): Promise<void> {
  if (EngineHolder.isUnlocked) return;
  const { controllerMessenger } = EngineHolder;
  await new Promise<void>((resolve, reject) => {
    const finish = () => {
      controllerMessenger.unsubscribe('KeyringController:unlock', unlock);
      signal?.removeEventListener('abort', abort);
    };
    const unlock = () => {
      finish();
      resolve();
    };
    const abort = () => {
      finish();
      reject(rpcErrors.internal('The connection has ended.'));
    };
    controllerMessenger.subscribe('KeyringController:unlock', unlock);
    if (signal?.aborted) abort();
    else signal?.addEventListener('abort', abort);
  });
}
