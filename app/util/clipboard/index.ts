export { ClipboardHelper, SECRET_COPY_LIFETIME_MS } from './ClipboardHelper';
export { usePastedSecret } from './usePastedSecret';
