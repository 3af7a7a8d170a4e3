import { EngineHolder } from '~/core/Engine/holder';

/** Brings the accounts and their tree up to date with the keyrings of a wallet that has just been opened. */
export class AccountTreeInitService {
  async initializeAccountTree(): Promise<void> {
    const { AccountsController, AccountTreeController } = EngineHolder.context;
    await AccountsController.updateAccounts();
    AccountTreeController.init();
  }

  async clearState(): Promise<void> {
    EngineHolder.context.AccountTreeController.clearState();
  }
}

export const accountTreeInitService = new AccountTreeInitService();
