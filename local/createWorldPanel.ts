import * as v from 'valibot';
import { command, type Panel } from './backends/backend';
import type { WorldParts } from './WorldParts';
import { testWallets } from './wallets';

const DAY_SECONDS = 86_400;

/** Commands and notes that concern all back ends, under the name "world". */
export function createWorldPanel({ url, appUrl, clock, chains, backends }: WorldParts) {
  return {
    notes: () => ({
      ...(appUrl && { 'The wallet; in a private window, a second phone': appUrl }),
      'A funded phrase to import (public: never use it on a real network)': testWallets.funded.recoveryPhrase,
      'A network to add, with the chain id 777': `${url}/chains/777`,
      "The world's clock": new Date(clock.now()).toISOString(),
    }),
    commands: {
      fund: command({
        input: v.object({ address: v.pipe(v.string(), v.trim()) }),
        run: async ({ address }) => (await import('./fundAccount')).fundAccount({ worldUrl: url, address }),
        button: { label: 'Pay it coins and tokens', example: { address: '' } },
      }),
      /**
       * Moves the simulated clock; each running chain mines a block at the new time. The wallet's clock doesn't move.
       */
      moveClock: command({
        input: v.object({ seconds: v.pipe(v.number(), v.integer(), v.minValue(0)) }),
        run: ({ seconds }) => clock.move(seconds * 1000, () => chains.followClock()),
        button: { label: 'Move the clock ahead', example: { seconds: DAY_SECONDS } },
      }),
      /** Cuts all web sockets and streamed answers. */
      dropSockets: command({
        input: v.object({ of: v.optional(v.string()) }),
        run: ({ of }) => backends.dropSockets(of),
        button: { label: 'Drop every socket', example: {} },
      }),
    },
  } satisfies Panel;
}
