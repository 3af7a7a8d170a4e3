import { toErrorMessage } from '@nembra/primitives';
import { Component, type ErrorInfo, type ReactNode } from 'react';
import { trackErrorAsAnalytics } from '~/core/Analytics';
import { AppLogger } from '~/util/logger';

type Props = {
  componentLabel: string;
  onError?: () => void;
  /** For failures that are expected now and then: they are counted, not reported. */
  dontTrackAsError?: boolean;
  children?: ReactNode;
};

/** When what it holds fails to draw, that part disappears and the rest of the screen stays. */
export class ComponentErrorBoundary extends Component<Props, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override componentDidCatch(error: unknown, info: ErrorInfo): void {
    const { componentLabel, onError, dontTrackAsError } = this.props;
    onError?.();
    const message = toErrorMessage(error);
    if (dontTrackAsError) trackErrorAsAnalytics(`Component Error Boundary: ${componentLabel}`, message);
    else AppLogger.error(error, { View: componentLabel, ...info });
  }

  override render() {
    return this.state.hasFailed ? null : this.props.children;
  }
}
