export type DebugLogger = {
  (message: string, ...details: unknown[]): void;
  /** Whether the lines go anywhere, for what is costly to put together. */
  readonly enabled: boolean;
};

type DebugSink = (namespace: string, message: string, ...details: unknown[]) => void;

let sink: DebugSink | undefined;
const namespaces = new WeakMap<DebugLogger, string>();

/** Makes a debug logger under a name. It writes nowhere until `setDebugLogSink` gives it a place. */
export function createProjectLogger(name: string): DebugLogger {
  const write = (message: string, ...details: unknown[]) => sink?.(name, message, ...details);
  const log: DebugLogger = Object.defineProperty(write as typeof write & { enabled: boolean }, 'enabled', {
    get: () => sink !== undefined,
  });
  namespaces.set(log, name);
  return log;
}

/** Makes a logger for one part of a project, under "<project>:<name>". */
export function createModuleLogger(projectLogger: DebugLogger, name: string): DebugLogger {
  return createProjectLogger(`${namespaces.get(projectLogger)}:${name}`);
}

/** Says where the debug lines of all loggers go; nowhere without a sink. */
export function setDebugLogSink(newSink: DebugSink | undefined): void {
  sink = newSink;
}
