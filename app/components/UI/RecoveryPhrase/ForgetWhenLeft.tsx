import { Fragment, type ReactNode, useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { isPasskeyAwaited } from '~/core/Passkeys';
import { appState } from '~/platform/app-state';
import { selectIsUnlocked } from '~/selectors/keyringController';

/**
 * Around what shows a secret for the password. Whoever picks the phone up next finds neither the secret nor a typed
 * password, also of a check that ends later.
 */
export function ForgetWhenLeft({ children }: { children: ReactNode }) {
  const isUnlocked = useSelector(selectIsUnlocked);
  const [visit, setVisit] = useState(0);
  useEffect(
    () =>
      appState.subscribe((phase) => {
        // The phone's question for a passkey covers the app. Taken for an absence, its answer would find nobody.
        if (phase === 'background' && !isPasskeyAwaited()) setVisit((count) => count + 1);
      }),
    [],
  );
  return <Fragment key={`${visit} ${isUnlocked}`}>{children}</Fragment>;
}
