import { Fragment, type ReactNode, useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { appState } from '~/platform/app-state';
import { isPhoneAsking } from '~/platform/phone-question';
import { selectIsUnlocked } from '~/selectors/keyringController';

/**
 * Remounts its children when the app goes to the background or the wallet locks. A secret or a typed password is then
 * gone, even if a password check ends later.
 */
export function ForgetWhenLeft({ children }: { children: ReactNode }) {
  const isUnlocked = useSelector(selectIsUnlocked);
  const [visit, setVisit] = useState(0);
  useEffect(
    () =>
      appState.subscribe((phase) => {
        // A system dialog also moves the app to the background. Remounting then would lose its answer.
        if (phase === 'background' && !isPhoneAsking()) setVisit((count) => count + 1);
      }),
    [],
  );
  return <Fragment key={`${visit} ${isUnlocked}`}>{children}</Fragment>;
}
