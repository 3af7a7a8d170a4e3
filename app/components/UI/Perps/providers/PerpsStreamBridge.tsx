import { useWebSocketHealthToast } from './WebSocketHealthToast';

/** Watches what concerns all perps screens. It stands once, in their root. */
export function PerpsStreamBridge() {
  useWebSocketHealthToast();
  return null;
}
