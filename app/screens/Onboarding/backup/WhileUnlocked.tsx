import type { ReactNode } from 'react';
import { useSelector } from 'react-redux';
import { ScreenshotDeterrent } from '~/components/UI/RecoveryPhrase';
import { selectIsUnlocked } from '~/selectors/keyringController';

/** Around a step that holds the phrase: no picture is taken of it, and it ends with the lock, and the phrase with it. */
export function WhileUnlocked({ children }: { children: ReactNode }) {
  const isUnlocked = useSelector(selectIsUnlocked);
  return (
    <>
      <ScreenshotDeterrent />
      {isUnlocked ? children : null}
    </>
  );
}
