import { learnTimeFrom, sendRequest } from '@nembra/controller-host';
import { onTestFinished } from 'vitest';

/** Until the test ends, the phone's clock is ahead of the correct time, which a back end has told. */
export async function setClockAhead(aheadMs: number): Promise<void> {
  const backEnd = 'https://own.example';
  onTestFinished(learnTimeFrom({ backEnds: [backEnd], steadyNow: () => performance.now() }));
  const date = new Date(Date.now() - aheadMs).toUTCString();
  await sendRequest(backEnd, { method: 'POST', fetchFunction: async () => new Response(null, { headers: { date } }) });
}
