import { EthScope } from '@nembra/primitives';
import { type RampsOrder, RampsOrderStatus } from '@nembra/ramps-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { getFormattedAddressFromInternalAccount } from '~/selectors/accountsController';
import { selectSelectedInternalAccountByScope } from '~/selectors/accountTreeController';
import { getHasAgreedTransakNativePolicy } from '~/selectors/fiatOrders';
import { AppLogger } from '~/util/logger';
import { NATIVE_PROVIDER } from './placeNativeOrder';
import { checkExistingToken, isHttpUnauthorized } from './signIn';

/** Looks for card payments with the native provider after which the user did not return to the wallet. */
export async function findPaidOrders(walletAddress?: string): Promise<void> {
  const state = ReduxService.store.getState();
  // Most users have never bought from this provider.
  if (!getHasAgreedTransakNativePolicy(state)) return;
  try {
    const account = selectSelectedInternalAccountByScope(state)(EthScope.Eoa);
    const address = walletAddress ?? (account && getFormattedAddressFromInternalAccount(account));
    if (!address || !(await checkExistingToken())) return;
    const { RampsController } = EngineHolder.context;
    // An order created by the wallet is updated under its own id, because that id tells which feature it belongs to.
    const named = RampsController.state.orders.filter(isNamedOnly);
    await Promise.allSettled(
      named.map((order) =>
        RampsController.getOrder(NATIVE_PROVIDER.providerCode, order.providerOrderId, order.walletAddress),
      ),
    );
    await RampsController.transakFindOrders(address);
  } catch (error) {
    if (!isHttpUnauthorized(error))
      AppLogger.error(error, 'The orders with the native provider could not be looked for');
  }
}

const isNamedOnly = ({ provider, status }: RampsOrder): boolean =>
  status === RampsOrderStatus.Precreated && Boolean(provider?.id.endsWith(NATIVE_PROVIDER.providerCode));
