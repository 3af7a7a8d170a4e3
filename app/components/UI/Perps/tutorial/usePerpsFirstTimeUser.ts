import { selectIsFirstTimeUser } from '@nembra/perps-controller';
import { useMemo } from 'react';
import { getPerpsController } from '~/core/Perps';
import { usePerpsSelector } from '../markets/useMarketList';

const operations = {
  markTutorialCompleted: () => getPerpsController()?.markTutorialCompleted(),
  resetFirstTimeUserState: () => getPerpsController()?.resetFirstTimeUserState(),
  clearPendingTransactionRequests: () => getPerpsController()?.clearPendingTransactionRequests(),
};

/** Whether the user is new to perps on the selected network, and functions to change that. */
export function usePerpsFirstTimeUser() {
  const isFirstTimeUser = usePerpsSelector((state) => (state ? selectIsFirstTimeUser(state) : true));
  return useMemo(() => ({ isFirstTimeUser, ...operations }), [isFirstTimeUser]);
}
