import { EthScope } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { getFormattedAddressFromInternalAccount } from '~/selectors/accountsController';
import { selectSelectedInternalAccountByScope } from '~/selectors/accountTreeController';
import { getHasAgreedTransakNativePolicy } from '~/selectors/fiatOrders';
import { AppLogger } from '~/util/logger';
import { checkExistingToken, isHttpUnauthorized } from './signIn';

/** Looks for card payments with the native provider whose way back was never taken. */
export async function findPaidOrders(walletAddress?: string): Promise<void> {
  const state = ReduxService.store.getState();
  // Most people have never bought there.
  if (!getHasAgreedTransakNativePolicy(state)) return;
  try {
    const account = selectSelectedInternalAccountByScope(state)(EthScope.Eoa);
    const address = walletAddress ?? (account && getFormattedAddressFromInternalAccount(account));
    if (address && (await checkExistingToken())) {
      await EngineHolder.context.RampsController.transakFindOrders(address);
    }
  } catch (error) {
    if (!isHttpUnauthorized(error))
      AppLogger.error(error, 'The orders with the native provider could not be looked for');
  }
}
