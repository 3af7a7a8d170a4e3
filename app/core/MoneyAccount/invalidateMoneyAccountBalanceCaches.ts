import { EngineHolder } from '~/core/Engine/holder';
import { reactQueryService } from '~/core/ReactQueryService';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectPrimaryMoneyAccount } from '~/selectors/moneyAccountController';
import { AppLogger } from '~/util/logger';
import { MoneyAccountApiDataServiceQueryKeys, MoneyAccountBalanceServiceQueryKeys } from '~/util/money';

/** Makes the balance be read again, even if no screen shows it. */
export async function invalidateMoneyAccountBalanceCaches(address: string): Promise<void> {
  const { controllerMessenger } = EngineHolder;
  const { FETCH_BALANCE_WITH_FALLBACK, GET_MONEY_ACCOUNT_BALANCE } = MoneyAccountBalanceServiceQueryKeys;
  const { FETCH_POSITIONS } = MoneyAccountApiDataServiceQueryKeys;
  // The balance that screens request is computed from these two queries.
  await Promise.all([
    controllerMessenger.call('MoneyAccountBalanceService:invalidateQueries', {
      queryKey: [GET_MONEY_ACCOUNT_BALANCE, address],
    }),
    controllerMessenger.call('MoneyAccountApiDataService:invalidateQueries', {
      queryKey: [FETCH_POSITIONS, address.toLowerCase()],
    }),
  ]);
  await reactQueryService.queryClient.invalidateQueries({
    queryKey: [FETCH_BALANCE_WITH_FALLBACK, address],
    refetchType: 'all',
  });
}

/** Reads everything about the money account again. The services keep their answers too, so these are dropped first. */
export async function refetchMoneyAccount(): Promise<void> {
  const { controllerMessenger } = EngineHolder;
  await Promise.all([
    controllerMessenger.call('MoneyAccountBalanceService:invalidateQueries'),
    controllerMessenger.call('MoneyAccountApiDataService:invalidateQueries'),
  ]);
  await reactQueryService.queryClient.invalidateQueries({
    predicate: ({ queryKey: [name] }) => typeof name === 'string' && /^MoneyAccount|^money$/.test(name),
  });
}

/** Starts a new read of the money account's balance, which another phone may have changed. */
export function refreshMoneyAccountBalance(): void {
  const address = selectPrimaryMoneyAccount(ReduxService.store.getState())?.address;
  if (!address) return;
  invalidateMoneyAccountBalanceCaches(address).catch((error) =>
    AppLogger.error(error, 'The balance of the money account could not be read again'),
  );
}
