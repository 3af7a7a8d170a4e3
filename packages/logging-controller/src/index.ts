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
