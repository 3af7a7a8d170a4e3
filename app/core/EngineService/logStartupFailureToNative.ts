const CHUNK_LENGTH = 1000;
const ERROR_LEVEL = 3;

/** Writes to the phone's own log, which can be read even if the app fails too early to report anything. */
export function logStartupFailureToNative(error: unknown, stage: string): void {
  try {
    const { nativeLoggingHook } = globalThis as { nativeLoggingHook?: (line: string, level: number) => void };
    if (!nativeLoggingHook) return;
    const { name, message, stack = '' } = error instanceof Error ? error : new Error(String(error));
    const text = `${name}: ${message}\n${stack}`;
    const count = Math.max(1, Math.ceil(text.length / CHUNK_LENGTH));
    for (let index = 0; index < count; index++) {
      const chunk = text.slice(index * CHUNK_LENGTH, (index + 1) * CHUNK_LENGTH);
      nativeLoggingHook(`[VORN_ENGINE_INIT][${stage}][${index + 1}/${count}] ${chunk}`, ERROR_LEVEL);
    }
  } catch {
    // The original failure matters more than this one.
  }
}
