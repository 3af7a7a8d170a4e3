/** Keeps the latest notable events for the logs that a user can send to support. */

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
