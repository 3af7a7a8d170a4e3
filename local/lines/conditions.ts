import type { ServerResponse } from 'node:http';
import { setTimeout as wait } from 'node:timers/promises';
import { breakLine, RequestError } from '../http';

/** Network faults, which every service has as scenarios. */
export const conditions = ['slow', 'failing', 'silent', 'down', 'answer-lost'] as const;

export const SLOW_MS = 3000;

/** With `only`, the scenario applies to requests whose path or body contains that text, and `normal` to the others. */
export type ScenarioChoice = { scenario: string; only?: string };

export function scenarioFor(
  choice: ScenarioChoice | undefined,
  { path = '', bytes }: { path?: string; bytes: Buffer },
): string {
  if (!choice) return 'normal';
  const { scenario, only } = choice;
  return only === undefined || path.includes(only) || bytes.includes(only) ? scenario : 'normal';
}

/** Answers a request under a network fault. `work` carries it out and returns a function that sends the answer. */
export async function answerUnder(
  scenario: string,
  response: ServerResponse,
  work: () => Promise<() => void | Promise<void>>,
): Promise<void> {
  if (scenario === 'silent') return;
  if (scenario === 'failing') throw new RequestError(503, 'The service is unavailable');
  if (scenario === 'down') return void response.destroy();
  if (scenario === 'answer-lost') {
    await work().catch(() => {});
    return breakLine(response.socket);
  }
  if (scenario === 'slow') await wait(SLOW_MS, undefined, { ref: false });
  if (!response.destroyed) await (await work())();
}
