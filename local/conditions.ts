import type { ServerResponse } from 'node:http';
import { setTimeout as wait } from 'node:timers/promises';
import { sendJson } from './http';

/** What can befall any line to the outside, whoever is at its other end. */
export const conditions = ['slow', 'failing', 'silent', 'down'] as const;

const SLOW_MS = 3000;

/** Lets the condition take its course; true when it has used up the request, so that nobody else may answer it. */
export async function meetCondition(scenario: string, response: ServerResponse): Promise<boolean> {
  switch (scenario) {
    case 'slow':
      await wait(SLOW_MS, undefined, { ref: false });
      return response.destroyed;
    case 'failing':
      sendJson(response, 503, { error: 'The service is unavailable' });
      return true;
    case 'silent':
      return true;
    case 'down':
      response.destroy();
      return true;
    default:
      return false;
  }
}
