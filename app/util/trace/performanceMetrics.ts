/** A step that has ended. It says how long the app took for it, and nothing of what it was about. */
export type PerformanceMetric = { name: string; startTime: number; duration: number };

const MAX_KEPT = 200;

const open = new Map<string, { name: string; startTime: number }>();
let finished: readonly PerformanceMetric[] = [];

/** The last steps that were measured. They leave the phone only when its user shares them. */
export const performanceMetrics = {
  list: (): readonly PerformanceMetric[] => finished,

  start(key: string, step: { name: string; startTime: number }): void {
    open.delete(key);
    // Some steps never end.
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
