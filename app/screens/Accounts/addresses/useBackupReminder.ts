import { useEffect } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { protectWalletModalVisible } from '~/actions/user';
import type { RootState } from '~/store/types';

const selectIsDue = ({ user }: RootState) => !user.seedphraseBackedUp && !user.protectWalletModalSeen;

/** For screens that invite deposits: asks once for a backup when the wallet has none. */
export function useBackupReminder(): void {
  const dispatch = useDispatch();
  const isDue = useSelector(selectIsDue);
  useEffect(() => {
    if (isDue) dispatch(protectWalletModalVisible());
  }, [isDue, dispatch]);
}
