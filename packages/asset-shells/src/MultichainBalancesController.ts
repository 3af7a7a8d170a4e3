import { type MultichainBalances, toMultichainBalances } from '@nembra/asset-views';
import { AssetShell, type Holdings, readHoldings, type ShellOptions } from './AssetShell';

export type MultichainBalancesControllerState = { balances: MultichainBalances };

const name = 'MultichainBalancesController';

export class MultichainBalancesController extends AssetShell<typeof name, MultichainBalancesControllerState, Holdings> {
  constructor(options: ShellOptions<typeof name>) {
    const derive = (holdings: Holdings) => ({ balances: toMultichainBalances(holdings) });
    super({ name, empty: { balances: {} }, read: readHoldings, derive }, options);
  }

  async updateBalance(accountId: string): Promise<void> {
    const account = this.messenger.call('AccountsController:getState').internalAccounts.accounts[accountId];
    if (!account) throw new Error('No account has this id');
    await this.messenger.call('AssetsController:getAssets', [account], { forceUpdate: true });
  }
}
