export const remoteDappsEvents = {
  CONNECT_REQUEST_CANCELLED: 'Connect Request Cancelled',
  CONNECT_REQUEST_COMPLETED: 'Connect Request Completed',
  CONNECT_REQUEST_OTPFAILURE: 'Connect Request Otpfailure',
  CONNECT_REQUEST_STARTED: 'Connect Request Started',
  REMOTE_CONNECTION_REQUEST_RECEIVED: 'Remote Connection Request Received',
} as const;
