export { MenuButton } from './MenuButton';
export { ScanButton } from './ScanButton';
export { useOpenScanner } from './useOpenScanner';
