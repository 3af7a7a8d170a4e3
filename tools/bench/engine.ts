import { importFromApp } from './importFromApp';
import type { Measure } from './measure';

/** Measures how long the Engine takes for a change and for its start. */
export async function measureEngine(): Promise<Measure[]> {
  return (await importFromApp<typeof import('./insideEngine')>('./tools/bench/insideEngine.ts')).measure();
}
