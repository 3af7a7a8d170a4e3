import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';
import { isMoneyAccountEnabled } from '~/util/money';

/** Brings the accounts and their tree up to date with the keyrings of a wallet that has just been opened. */
export class AccountTreeInitService {
  async initializeAccountTree(): Promise<void> {
    const { AccountsController, AccountTreeController } = EngineHolder.context;
    await AccountsController.updateAccounts();
    AccountTreeController.init();
    await this.#initializeMoneyAccounts();
  }

  async clearState(): Promise<void> {
    EngineHolder.context.AccountTreeController.clearState();
  }

  /** A failure here must not block the unlock: the next unlock or change of the flags tries again. */
  async #initializeMoneyAccounts(): Promise<void> {
    const { MoneyAccountController, RemoteFeatureFlagController } = EngineHolder.context;
    if (!isMoneyAccountEnabled(RemoteFeatureFlagController.state.remoteFeatureFlags)) return;
    await MoneyAccountController.init().catch((error) =>
      AppLogger.error(error, 'The money accounts could not be set up'),
    );
  }
}

export const accountTreeInitService = new AccountTreeInitService();
