/*
 * Measures the Engine with 100 extra controllers that each hold about 50 KB of state. The
 * controllers are registered and their files written before the Engine starts, because the start
 * reads both. The start is compared with merely reading and parsing the files. One small change,
 * followed until the store has it, is compared with the same change made by Immer on a plain copy
 * of the store's state.
 */
import '../test/node-setup';
import { BaseController, Messenger, type RootMessenger } from '@nembra/controller-host';
import { produce } from 'immer';
import { Engine } from '~/core/Engine';
import { MESSENGER_CLIENTS } from '~/core/Engine/messengerClients';
import { EngineService } from '~/core/EngineService';
import { ReduxService } from '~/core/redux/ReduxService';
import { fileStorage } from '~/platform/file-storage';
import { createStore } from '~/store/createStore';
import type { Measure } from './measure';

const CLIENTS = 100;
const STATE_KILOBYTES = 50;
const ROUNDS = 2000;

type Balances = Record<string, Record<string, string>>;
type BenchState = { balances: Balances };
type Mirrored = { engine: { backgroundState: Record<string, BenchState> } };
type Task = (round: number) => void;
type BenchMessenger = Messenger<string>;

const flags = { persist: true, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: true };

class BenchController extends BaseController<string, BenchState> {
  setBalance(balance: string): void {
    this.update(setBalance(balance));
  }
}

/**
 * The controller and the comparison share this edit, so both do the same work. It returns
 * undefined because Immer would take any other returned value for a new state.
 */
const setBalance = (balance: string) => (state: BenchState) => {
  state.balances['0x7']!['0x7'] = balance;
  return undefined;
};

/** Loaded by `importFromApp`, which finds the app's modules. */
export async function measure(): Promise<Measure[]> {
  const names = Array.from({ length: CLIENTS }, (_, index) => `Bench${index}Controller`);
  const text = JSON.stringify({ balances: createBalances() });
  // Each client is added to the Engine's own table, and gets its part of the stored state by its
  // name.
  for (const name of names) {
    (MESSENGER_CLIENTS as Record<string, unknown>)[name] = {
      getMessenger: (parent: RootMessenger) => new Messenger({ namespace: name, parent }),
      init: ({
        controllerMessenger,
        persistedState,
      }: {
        controllerMessenger: BenchMessenger;
        persistedState: object;
      }) => ({
        controller: new BenchController({
          name,
          metadata: { balances: flags },
          messenger: controllerMessenger as never,
          state: (persistedState as Record<string, BenchState>)[name]!,
        }),
      }),
    };
    await fileStorage.write(`persist-${name}`, text);
  }

  ReduxService.store = createStore();
  // Reads all files at once and parses them: the least that any start from disk has to do.
  const reading = await timed(() =>
    Promise.all(names.map(async (name) => JSON.parse((await fileStorage.read(`persist-${name}`))!))),
  );
  const start = await timed(() => EngineService.start());

  const controller = (Engine.context as unknown as Record<string, BenchController>)[names[7]!]!;
  // Starts from the full mirrored state, so the comparison copies paths in an equally large tree.
  // Each round builds on the root of the last one.
  let root = ReduxService.store.getState() as unknown as Mirrored;
  const [alone, whole] = medians([
    (round) => {
      // The text differs in each round. With an equal value Immer would return the same root and
      // there would be nothing to measure.
      root = produce(root, ({ engine }) => setBalance(`alone ${round}`)(engine.backgroundState[names[7]!]!));
    },
    (round) => {
      controller.setBalance(`whole ${round}`);
      // Hands the change to the store within the timed task instead of leaving it for later.
      EngineService.flushState();
    },
  ]);
  await Engine.destroyEngine();
  return [
    {
      name: `update to settled store, ${(CLIENTS * STATE_KILOBYTES) / 1000} MB mirrored`,
      unit: 'µs',
      value: whole,
      bare: alone,
      aim: 1.5,
    },
    { name: `Engine from disk, ${CLIENTS} clients`, unit: 'ms', value: start, bare: reading },
  ];
}

/**
 * Makes 25 × 25 = 625 balances of 50 × 1.4 = 70 characters, which is 43,750. Keys and punctuation
 * bring the JSON to about 50,000. The keys are hexadecimal, so the edited `0x7` exists at both
 * levels.
 */
function createBalances(): Balances {
  const rows = Array.from({ length: 25 }, (_, chain) => {
    const tokens = Array.from({ length: 25 }, (_, token) => [
      `0x${token.toString(16)}`,
      'x'.repeat(STATE_KILOBYTES * 1.4),
    ]);
    return [`0x${chain.toString(16)}`, Object.fromEntries(tokens)];
  });
  return Object.fromEntries(rows);
}

async function timed(task: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await task();
  return performance.now() - start;
}

/** Returns medians in microseconds. The tasks alternate, so that other load on the machine affects both equally. */
function medians(tasks: [Task, Task]): [number, number] {
  const times: [number[], number[]] = [[], []];
  for (let round = 0; round < ROUNDS; round++) {
    for (const index of [0, 1] as const) {
      const start = performance.now();
      tasks[index](round);
      times[index].push((performance.now() - start) * 1000);
    }
  }
  const median = (all: number[]) => {
    // The first half only warms up the compiler.
    const settled = all.slice(ROUNDS / 2).sort((a, b) => a - b);
    // Of 2,000 rounds 1,000 remain, and index 500 is the upper of the two middle values.
    return settled[Math.floor(settled.length / 2)] ?? 0;
  };
  return [median(times[0]), median(times[1])];
}
