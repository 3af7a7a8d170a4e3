import { BottomSheet } from '@nembra/design-system';
import type { ReactNode } from 'react';

/** A sheet that can be swiped away while the work behind it goes on. */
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
