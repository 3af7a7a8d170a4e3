export { ClipboardHelper } from './ClipboardHelper';
export { usePastedSecret } from './usePastedSecret';
