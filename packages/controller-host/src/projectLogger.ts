export type DebugLogger = (message: string, ...details: unknown[]) => void;

type DebugSink = (namespace: string, message: string, ...details: unknown[]) => void;

let sink: DebugSink | undefined;
const namespaces = new WeakMap<DebugLogger, string>();

/** Makes a debug logger under a name. It writes nowhere until `setDebugLogSink` gives it a place. */
export function createProjectLogger(name: string): DebugLogger {
  const log: DebugLogger = (message, ...details) => sink?.(name, message, ...details);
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
