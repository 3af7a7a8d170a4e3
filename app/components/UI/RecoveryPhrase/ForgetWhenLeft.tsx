import { Fragment, type ReactNode, useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { appState } from '~/platform/app-state';
import { isPhoneAsking } from '~/platform/phone-question';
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
        // A question of the phone's covers the app. Taken for an absence, the answer to it would find nobody.
        if (phase === 'background' && !isPhoneAsking()) setVisit((count) => count + 1);
      }),
    [],
  );
  return <Fragment key={`${visit} ${isUnlocked}`}>{children}</Fragment>;
}
