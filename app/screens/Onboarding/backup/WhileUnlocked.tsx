import type { ReactNode } from 'react';
import { useSelector } from 'react-redux';
import { ScreenshotDeterrent } from '~/components/UI/RecoveryPhrase';
import { selectIsUnlocked } from '~/selectors/keyringController';

/** Wraps a step that shows the recovery phrase: it forbids screenshots, and unmounts the step when the wallet locks. */
export function WhileUnlocked({ children }: { children: ReactNode }) {
  const isUnlocked = useSelector(selectIsUnlocked);
  return (
    <>
      <ScreenshotDeterrent />
      {isUnlocked ? children : null}
    </>
  );
}
