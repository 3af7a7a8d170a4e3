import { BottomSheet } from '@nembra/design-system';
import type { ReactNode } from 'react';

/** A progress sheet that the user can swipe away while the work continues. */
export function LoaderModal({
  isVisible,
  onCancel,
  children,
}: {
  isVisible: boolean;
  onCancel: () => void;
  children: ReactNode;
}) {
  return isVisible ? <BottomSheet onClose={onCancel}>{children}</BottomSheet> : null;
}
