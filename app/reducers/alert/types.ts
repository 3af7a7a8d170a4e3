export type AlertState = {
  isVisible: boolean;
  /** Milliseconds until the alert hides itself; null to stay. */
  autodismiss: number | null;
  content: 'storage-full-alert' | 'clipboard-alert' | null;
  data: { msg: string } | null;
};
