import type { Engine } from '../Engine';
import { followUser } from './followUser';

/**
 * Each time the user comes to the unlocked wallet, looks again at payments and bridges that failed in the last days: the
 * service that carried them may have paid or refunded since.
 */
export function reviseFailures(engine: Engine): void {
  const { BridgeStatusController, KeyringController, TransactionPayController } = engine.context;
  let wasThere = false;
  followUser(engine, (isThere) => {
    const isHere = isThere && KeyringController.isUnlocked();
    if (isHere && !wasThere) {
      void BridgeStatusController.reviseFailures();
      void TransactionPayController.reviseFailures();
    }
    wasThere = isHere;
  });
}
