/*
 * Serves a simulated Ledger through routes that list the device and pass command bytes to it. The
 * active scenario picks the table of routes, and through MOODS it also decides how the device
 * behaves. Requests, the two commands and the notes share one SimulatedLedger, so `press` can
 * answer a request that an exchange is still waiting on.
 */
import * as v from 'valibot';
import { toHex } from 'viem';
import { type Backend, type BackendRequest, command, type Surroundings } from '../backend';
import { readInput } from '../readInput';
import { endpoints } from '../route';
import { type LedgerMood, SimulatedLedger } from './SimulatedLedger';

/**
 * The keys are also scenario names: createLedger gives each of them the same routes. A scenario
 * without an entry here, such as `empty`, uses the normal mood.
 */
const MOODS: Record<string, LedgerMood> = {
  normal: {},
  waits: { owner: 'waits' },
  refuses: { owner: 'refuses' },
  locked: { isLocked: true },
  dashboard: { app: 'BOLOS' },
  'another-app': { app: 'Bitcoin' },
  'blind-signing-off': { signsBlindly: false },
  'another-phrase': { phrase: 'other' },
};

const DEVICE = { id: 'D0:0D:1E:D6:E2:01', name: 'Ledger Nano X 1A2B' };

/**
 * Accepts 5 to 260 bytes of lowercase hex: four header bytes and a length byte, then at most the
 * 255 data bytes which that length can count.
 */
const ExchangeSchema = v.object({ apdu: v.pipe(v.string(), v.regex(/^0x([0-9a-f]{2}){5,260}$/)) });

/** Simulated Ledgers in Bluetooth range: the list of devices, and their answers to command bytes. */
export function createLedger(world: Surroundings) {
  const ledger = new SimulatedLedger(() => MOODS[world.scenarioOf('ledger')] ?? MOODS.normal!);
  const exchange = async ({ body, signal }: BackendRequest) => {
    const { apdu } = readInput(ExchangeSchema, body);
    // The device can go out of range while a request is on its screen.
    const gone = new AbortController();
    const isGone = () => world.scenarioOf('ledger') === 'out-of-reach';
    const watch = setInterval(() => isGone() && gone.abort(), 50);
    // Either the caller giving up or the device leaving ends the wait.
    const line = AbortSignal.any([signal, gone.signal]);
    // Clears the timer on failure too; otherwise it would go on polling after the request.
    const answer = await ledger.exchange(Buffer.from(apdu.slice(2), 'hex'), line).finally(() => clearInterval(watch));
    // Asks for the scenario again, since the device may have left after the last 50 ms check.
    return isGone() ? GONE : { body: { answer: toHex(answer) } };
  };
  const answer = endpoints({
    'GET /devices': () => ({ body: [DEVICE] }),
    [`POST /devices/${DEVICE.id}/exchange`]: exchange,
  });
  const outOfReach = endpoints({ 'GET /devices': () => ({ body: [] }), 'POST /devices/.*': () => GONE });

  return {
    scenarios: {
      ...(Object.fromEntries(Object.keys(MOODS).map((name) => [name, answer])) as Record<
        keyof typeof MOODS,
        typeof answer
      >),
      normal: answer,
      empty: outOfReach,
      'out-of-reach': outOfReach,
      wrong: endpoints({
        'GET /devices': () => ({ body: [DEVICE] }),
        'POST /devices/.*': () => ({ body: { answer: '0x00ff9000' } }),
      }),
    },
    commands: {
      /** The text on its screen. */
      look: command({ input: v.object({}), run: () => ledger.screen }),
      /** Approves or refuses the shown request; false when there is none. */
      press: command({
        input: v.object({ approve: v.boolean() }),
        run: ({ approve }) => ledger.press(approve),
        button: { label: 'Press the Ledger', example: { approve: true } },
      }),
    },
    notes: () => ({ 'The Ledger shows': ledger.screen }),
  } satisfies Backend;
}

/**
 * Read only while a request is answered, so it may stand below createLedger.
 */
const GONE = { status: 410, body: { error: 'The device is out of reach' } };
