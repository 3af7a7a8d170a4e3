export { MenuButton } from './MenuButton';
export { useOpenScanner } from './useOpenScanner';
