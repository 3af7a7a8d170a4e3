export type AlertButton = { text: string; style?: 'default' | 'cancel' | 'destructive'; onPress?: () => void };

export type AlertContent = {
  title: string;
  message?: string;
  /** Defaults to one button that closes the alert. */
  buttons?: AlertButton[];
  /** False if only the buttons may close the alert. */
  cancelable?: boolean;
  /** Called when the wallet locks before the user has answered. Without it, the caller would wait for ever. */
  onDropped?(): void;
};

let waiting: readonly AlertContent[] = [];
const listeners = new Set<() => void>();

/** Shows a message or a question above all screens. Further alerts wait until this one is closed. */
export function showAlert(alert: AlertContent): void {
  setWaiting([...waiting, alert]);
}

/** Used by the component that draws the alerts. */
export const alerts = {
  getShown: (): AlertContent | undefined => waiting[0],
  subscribe(listener: () => void): () => void {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
  /** Closes the alert and runs the button's action. A second answer to the same alert does nothing. */
  answer(alert: AlertContent, button?: AlertButton): void {
    if (!waiting.includes(alert)) return;
    setWaiting(waiting.filter((other) => other !== alert));
    button?.onPress?.();
  },
  clear(): void {
    const dropped = waiting;
    setWaiting([]);
    for (const { onDropped } of dropped) onDropped?.();
  },
};

function setWaiting(next: readonly AlertContent[]): void {
  waiting = next;
  for (const listener of listeners) listener();
}
