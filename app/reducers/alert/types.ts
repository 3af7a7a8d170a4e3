export type AlertState = {
  isVisible: boolean;
  /** Milliseconds until the alert hides itself; null to stay. */
  autodismiss: number | null;
  /** The kind of alert. */
  content: 'storage-full-alert' | 'clipboard-alert' | null;
  data: { msg: string } | null;
};
