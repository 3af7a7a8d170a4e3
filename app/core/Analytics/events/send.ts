export const sendEvents = {
  QR_SCANNED: 'QR Scanned',
  SEND_RECIPIENT_SELECTED: 'Send Recipient Selected',
  SEND_STARTED: 'Send Started',
} as const;
