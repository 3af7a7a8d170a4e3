import { Component, type ErrorInfo, type ReactNode } from 'react';
import { AppLogger } from '~/util/logger';

type Props = {
  /** Names the place in the report. Never a parameter of a route, nor anything else that a user or a page has written. */
  label: string;
  /** What stands there instead; without one, nothing. It never shows the error, whose words may hold a secret. */
  fallback?: (retry: () => void) => ReactNode;
  onError?: (error: unknown) => void;
  /** False where the caller tells of the failure in its own way. */
  isReported?: boolean;
  children?: ReactNode;
};

/** Keeps a failure to draw from taking down more than what it holds. */
export class ErrorBoundary extends Component<Props, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override componentDidCatch(error: unknown, { componentStack }: ErrorInfo): void {
    const { label, onError, isReported = true } = this.props;
    onError?.(error);
    if (isReported) AppLogger.error(error, { View: label, componentStack });
  }

  override render() {
    const { children, fallback } = this.props;
    return this.state.hasFailed ? fallback?.(() => this.setState({ hasFailed: false })) : children;
  }
}
