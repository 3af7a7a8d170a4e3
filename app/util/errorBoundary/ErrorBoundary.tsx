import { Component, type ErrorInfo, type ReactNode } from 'react';
import { AppLogger } from '~/util/logger';

type Props = {
  /** Names the component in the error report. Must not contain route parameters or text from the user or a page. */
  label: string;
  /** Rendered after an error; nothing by default. It must not show the error, whose message may contain a secret. */
  fallback?: (retry: () => void) => ReactNode;
  onError?: (error: unknown) => void;
  /** False if the caller reports the error itself. */
  isReported?: boolean;
  children?: ReactNode;
};

/** Catches errors while its children render, so that the rest of the interface stays. */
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
