export { AppErrorBoundary } from './AppErrorBoundary';
export { ErrorBoundary } from './ErrorBoundary';
export { SectionErrorBoundary } from './SectionErrorBoundary';
export { screenLayout } from './screenLayout';
