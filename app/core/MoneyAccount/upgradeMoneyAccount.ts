import { isTerminalMoneyAccountUpgradeError } from '@nembra/money-account-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { selectMoneyEnableMoneyAccountFlag } from '~/selectors/featureFlagController/money';
import { selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { AppLogger } from '~/util/logger';

/**
 * A thunk that runs whenever the money area gets the focus: it completes the missing steps of the money account's
 * upgrade, and reports failures itself. After the signal, no further step begins.
 */
export const upgradeMoneyAccount =
  (signal: AbortSignal) =>
  async (_: unknown, getState: () => RootState): Promise<void> => {
    const state = getState();
    const address = selectPrimaryMoneyAccount(state)?.address;
    const isWanted = () => !signal.aborted && EngineHolder.isRunning && EngineHolder.isUnlocked;
    if (!address || !isWanted()) return;
    if (!selectMoneyEnableMoneyAccountFlag(state) || !selectBasicFunctionalityEnabled(state)) return;
    try {
      await EngineHolder.context.MoneyAccountUpgradeController.upgrade(address, isWanted);
    } catch (error) {
      if (isTerminalMoneyAccountUpgradeError(error)) AppLogger.error(error, 'The money account cannot be upgraded');
      else AppLogger.log('The money account is not upgraded yet', error);
    }
  };
