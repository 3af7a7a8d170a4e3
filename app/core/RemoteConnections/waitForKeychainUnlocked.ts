import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';

type Wait = {
  keyringController: { isUnlocked(): boolean };
  /** The waiting code, for the log. */
  context: string;
};

/** Resolves once the wallet is unlocked. Never rejects. */
export async function waitForKeychainUnlocked({ keyringController, context }: Wait): Promise<void> {
  if (keyringController.isUnlocked()) return;
  AppLogger.log(`${context} waits for the unlock`);
  const { controllerMessenger } = EngineHolder;
  await new Promise<void>((resolve) => {
    const finish = () => {
      controllerMessenger.unsubscribe('KeyringController:unlock', finish);
      resolve();
    };
    controllerMessenger.subscribe('KeyringController:unlock', finish);
  });
}
