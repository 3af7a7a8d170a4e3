import { buildAssetsBalanceUpdateFromPush, PUSH_SOURCE_NAME } from '@nembra/assets-controller';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectIsAssetsUnifyStateEnabled } from '~/selectors/featureFlagController/assetsUnifyState';
import type { Engine } from '../Engine';

/** Balances that the back end pushes are on the screen before the next poll. */
export function applyBalancePushes({ context, controllerMessenger }: Engine): void {
  controllerMessenger.subscribe('AccountActivityService:balanceUpdated', async (push) => {
    try {
      if (!push.address || !selectIsAssetsUnifyStateEnabled(ReduxService.store.getState())) return;
      const account = context.AccountsController.getAccountByAddress(push.address);
      const update = account && buildAssetsBalanceUpdateFromPush(push, account.id);
      if (update) await context.AssetsController.handleAssetsUpdate(update, PUSH_SOURCE_NAME);
    } catch {
      // The next poll brings the same balances.
    }
  });
}
