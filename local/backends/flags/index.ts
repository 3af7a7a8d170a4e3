import * as v from 'valibot';
import { type Backend, command, notFound, type Respond, type Surroundings } from '../backend';
import { flagScenarios, remoteFlags } from './remoteFlags';

/** Feature flags: GET / with client, distribution and environment in the query returns all flags by key. */
export function createFlags({ worldUrl }: Pick<Surroundings, 'worldUrl'>) {
  const overrides = new Map<string, unknown>();
  const answer =
    (read: () => unknown): Respond =>
    ({ method, path, query }) => {
      if (method !== 'GET' || path !== '/') return notFound;
      const { client, distribution, environment } = query;
      const isForWallet = client === 'mobile' && distribution === 'main' && environment === 'prod';
      return isForWallet ? { body: read() } : { status: 400, body: { error: 'No flags for this client' } };
    };
  // Flags write "{world}" for the address of the local back ends.
  const settle = (flags: object): object => JSON.parse(JSON.stringify(flags).replaceAll('{world}', worldUrl));
  const play = (flags: object) => {
    const settled = settle(flags);
    return answer(() => ({ ...settled, ...Object.fromEntries(overrides) }));
  };

  return {
    scenarios: {
      normal: play(remoteFlags),
      empty: play({}),
      wrong: answer(() => ['assetsUnifyState']),
      ...Object.fromEntries(
        Object.entries(flagScenarios).map(([name, flags]) => [name, play({ ...remoteFlags, ...flags })]),
      ),
    },
    commands: {
      /** Overrides a flag in every scenario. Without a value the flag is left out. */
      override: command({
        input: v.object({ flag: v.string(), value: v.optional(v.unknown()) }),
        run: ({ flag, value }) => void overrides.set(flag, value),
        button: { label: 'Override the flag', example: { flag: 'walletFrameworkRpcFailoverEnabled', value: false } },
      }),
      forgetOverrides: command({
        input: v.object({}),
        run: () => overrides.clear(),
        button: { label: 'Forget the overrides', example: {} },
      }),
    },
  } satisfies Backend;
}
