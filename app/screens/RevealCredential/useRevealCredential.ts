import type { AuthenticationResponse } from '@nembra/passkey-controller';
import { useState } from 'react';
import { useDispatch } from 'react-redux';
import { recordSRPRevealTimestamp } from '~/actions/privacy';
import { getPasswordWarning } from '~/components/UI/PasswordInput';
import { Authentication } from '~/core/Authentication';
import { EngineHolder } from '~/core/Engine/holder';
import { uint8ArrayToMnemonic } from '~/util/mnemonic';

/** Returns a keyring's recovery phrase for the typed password. */
export function useRevealCredential(keyringId: string | undefined) {
  const dispatch = useDispatch();
  const [password, setPassword] = useState('');
  const [phrase, setPhrase] = useState<string>();
  const [warning, setWarning] = useState('');
  const [isChecking, setIsChecking] = useState(false);

  const tryUnlock = () => reveal(() => Authentication.revealSRP(password, keyringId));

  const revealWithPasskey = (answer: AuthenticationResponse) =>
    reveal(async () => {
      const { PasskeyController } = EngineHolder.context;
      return uint8ArrayToMnemonic(await PasskeyController.exportSeedPhraseWithPasskey(answer, keyringId));
    });

  async function reveal(readPhrase: () => Promise<string>): Promise<void> {
    if (isChecking) return;
    setIsChecking(true);
    try {
      setPhrase(await readPhrase());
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

  const warn = (error: unknown) => setWarning(getPasswordWarning(error));
  return { password, changePassword, phrase, warning, warn, isChecking, tryUnlock, revealWithPasskey };
}
