/** Keeps the last notable requests for the logs that a user may send to support. */

export {
  getDefaultLoggingControllerState,
  type Log,
  type LogEntry,
  LoggingController,
  type LoggingControllerActions,
  type LoggingControllerEvents,
  type LoggingControllerMessenger,
  type LoggingControllerState,
} from './LoggingController';
