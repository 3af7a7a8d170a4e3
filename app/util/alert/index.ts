export type AlertButton = { text: string; style?: 'default' | 'cancel' | 'destructive'; onPress?: () => void };

export type AlertContent = {
  title: string;
  message?: string;
  /** One that only closes the alert when absent. */
  buttons?: AlertButton[];
  /** False where only its buttons may close the alert. */
  cancelable?: boolean;
  /** Hears of a question that a lock has taken away. Whoever waits for the answer would wait for ever. */
  onDropped?(): void;
};

let waiting: readonly AlertContent[] = [];
const listeners = new Set<() => void>();

/** Tells or asks the user something, above all screens. Alerts wait for each other. */
export function showAlert(alert: AlertContent): void {
  setWaiting([...waiting, alert]);
}

/** For the host that draws the alerts. */
export const alerts = {
  getShown: (): AlertContent | undefined => waiting[0],
  subscribe(listener: () => void): () => void {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
  /** Closes the alert and acts on the answer, once however often it is given. */
  answer(alert: AlertContent, button?: AlertButton): void {
    if (!waiting.includes(alert)) return;
    setWaiting(waiting.filter((other) => other !== alert));
    button?.onPress?.();
  },
  /** Drops every question unanswered. */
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
