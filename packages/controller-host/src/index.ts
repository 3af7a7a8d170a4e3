/** The base of controllers and services: the messenger, base classes, requests, time limits and queues. */

export {
  BaseController,
  type BaseControllerOptions,
  type StateMetadata,
  type StatePropertyMetadata,
} from './BaseController';
export {
  BaseDataService,
  type BaseDataServiceOptions,
  type DataServiceInvalidateQueriesAction,
  type DataServiceQuery,
} from './BaseDataService';
export { correctedNow, learnTimeFrom, type TimeSources } from './correctedNow';
export {
  ConnectionLostError,
  type FetchFunction,
  fetchAndRead,
  fetchJson,
  HttpError,
  type RequestOptions,
  RequestTimeoutError,
  sendRequest,
} from './http';
export { IntervalPollingBase } from './IntervalPollingBase';
export { isYoungerThan } from './isYoungerThan';
export {
  type AnyMessenger,
  type Capabilities,
  type EventHandler,
  Messenger,
  type MessengerOptions,
  type RootMessenger,
} from './Messenger';
export { Mutex } from './Mutex';
export { mapInTurns } from './mapInTurns';
export { Poller } from './Poller';
export { passOn } from './passOn';
export { createModuleLogger, createProjectLogger, type DebugLogger, setDebugLogSink } from './projectLogger';
export {
  BrokenCircuitError,
  createServicePolicy,
  type ServicePolicy,
  type ServicePolicyOptions,
} from './servicePolicy';
export { type TraceAttributes, type TraceFunction, type TraceRequest, type TraceSpan, traceFallback } from './trace';
export type * from './types';
export { wait } from './wait';
export { withTimeLimit } from './withTimeLimit';
