import { BannerAlert } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { strings } from '~/locales/i18n';
import { ErrorBoundary } from './ErrorBoundary';

/**
 * For a part of a screen that must not silently disappear: if a balance vanished, the user would think that the money
 * is lost.
 */
export function SectionErrorBoundary({ label, children }: { label: string; children: ReactNode }) {
  return (
    <ErrorBoundary label={label} fallback={drawFailure}>
      {children}
    </ErrorBoundary>
  );
}

const drawFailure = (retry: () => void) => (
  <BannerAlert
    severity="warning"
    description={strings('drawing_failed.section')}
    actionButtonLabel={strings('drawing_failed.retry')}
    actionButtonOnPress={retry}
    testID="section-failed"
  />
);
