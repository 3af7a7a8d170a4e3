import { useEffect, useState } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { recordSRPRevealTimestamp } from '~/actions/privacy';
import { getPasswordWarning } from '~/components/UI/PasswordInput';
import { Authentication } from '~/core/Authentication';
import { selectIsUnlocked } from '~/selectors/keyringController';

/** Trades the typed password for a keyring's recovery phrase, and forgets the phrase when the wallet locks. */
export function useRevealCredential(keyringId: string | undefined) {
  const dispatch = useDispatch();
  const isUnlocked = useSelector(selectIsUnlocked);
  const [password, setPassword] = useState('');
  const [phrase, setPhrase] = useState<string>();
  const [warning, setWarning] = useState('');
  const [isChecking, setIsChecking] = useState(false);

  useEffect(() => {
    if (!isUnlocked && phrase !== undefined) setPhrase(undefined);
  }, [isUnlocked, phrase]);

  async function tryUnlock(): Promise<void> {
    if (isChecking) return;
    setIsChecking(true);
    try {
      setPhrase(await Authentication.revealSRP(password, keyringId));
      setPassword('');
      dispatch(recordSRPRevealTimestamp(Date.now()));
    } catch (error) {
      setWarning(getPasswordWarning(error));
    } finally {
      setIsChecking(false);
    }
  }

  function changePassword(text: string): void {
    setPassword(text);
    setWarning('');
  }

  return { password, changePassword, phrase, warning, isChecking, tryUnlock };
}
