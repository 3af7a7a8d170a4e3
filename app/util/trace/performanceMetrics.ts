/** The duration of a finished step, without any user data. */
export type PerformanceMetric = { name: string; startTime: number; duration: number };

const MAX_KEPT = 200;

const open = new Map<string, { name: string; startTime: number }>();
let finished: readonly PerformanceMetric[] = [];

/** The last measured steps. They stay on the phone unless the user shares them. */
export const performanceMetrics = {
  list: (): readonly PerformanceMetric[] => finished,

  start(key: string, step: { name: string; startTime: number }): void {
    open.delete(key);
    // Drop the oldest open step, since some steps never end.
    const oldest = open.size >= MAX_KEPT ? open.keys().next().value : undefined;
    if (oldest !== undefined) open.delete(oldest);
    open.set(key, step);
  },

  end(key: string, endTime: number): void {
    const step = open.get(key);
    if (!step) return;
    open.delete(key);
    finished = [...finished, { ...step, duration: endTime - step.startTime }].slice(-MAX_KEPT);
  },
};
