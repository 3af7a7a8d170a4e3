export type DebugLogger = {
  (message: string, ...details: unknown[]): void;
  /** Whether the output is used. Check it before building an expensive message. */
  readonly enabled: boolean;
};

type DebugSink = (namespace: string, message: string, ...details: unknown[]) => void;

let sink: DebugSink | undefined;
const namespaces = new WeakMap<DebugLogger, string>();

/** Creates a named debug logger. It writes nothing until `setDebugLogSink` is called. */
export function createProjectLogger(name: string): DebugLogger {
  const write = (message: string, ...details: unknown[]) => sink?.(name, message, ...details);
  const log: DebugLogger = Object.defineProperty(write as typeof write & { enabled: boolean }, 'enabled', {
    get: () => sink !== undefined,
  });
  namespaces.set(log, name);
  return log;
}

/** Creates a logger for one part of a project, named "<project>:<name>". */
export function createModuleLogger(projectLogger: DebugLogger, name: string): DebugLogger {
  return createProjectLogger(`${namespaces.get(projectLogger)}:${name}`);
}

/** Sets the output of all debug loggers; undefined switches them off. */
export function setDebugLogSink(newSink: DebugSink | undefined): void {
  sink = newSink;
}
