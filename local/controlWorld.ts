import type { InferInput } from 'valibot';
import type { backends } from './backends';
import type { Command } from './backends/backend';
import type { BlockRhythm } from './chain/node';
import type { createWorldPanel } from './createWorldPanel';

type Panels = { world: ReturnType<typeof createWorldPanel> } & {
  [Name in keyof typeof backends]: ReturnType<Awaited<ReturnType<(typeof backends)[Name]>>>;
};
type Commands = {
  [Name in keyof Panels as Panels[Name] extends { commands: object } ? Name : never]: Panels[Name] extends {
    commands: infer Declared;
  }
    ? Declared
    : never;
};
type InputOf<Declared> = Declared extends Command ? InferInput<Declared['input']> : never;
type ResultOf<Declared> = Declared extends Command ? Awaited<ReturnType<Declared['run']>> : never;

/** A client of /control, by which tests change running local back ends, in Node or in a browser. */
export function controlWorld(worldUrl: string) {
  const change = (service: string, wishes: unknown) => request(`${worldUrl}/control/${service}`, 'POST', wishes);
  return {
    /** Sets a stand-in's scenario. With `only`, it applies to requests whose path or body contains that text. */
    setScenario: (backend: string, scenario: string, { only }: { only?: string } = {}) =>
      change(backend, { scenario, only }),

    /**
     * `network` is a name for the node provider's endpoint, a chain id for the chain itself, or undefined for all
     * endpoints.
     */
    setChainScenario: (wishes: { network?: string; scenario: string; only?: string }) => change('chains', wishes),

    setBlocks: ({ chainId, blocks }: { chainId: number; blocks: BlockRhythm }) =>
      change('chains', { network: String(chainId), blocks }),

    /** Runs a command of a stand-in, or of the "world" itself. */
    async run<Service extends keyof Commands, Name extends keyof Commands[Service] & string>(
      service: Service,
      name: Name,
      input: InputOf<Commands[Service][Name]>,
    ): Promise<ResultOf<Commands[Service][Name]>> {
      return (await (await change(`${service}/${name}`, input)).json()).result;
    },

    /**
     * The latest requests to a back end, or to all `chains`, the oldest first. Web socket messages have the method
     * "MESSAGE".
     */
    async readRequests(service: string): Promise<RecordedRequest[]> {
      return (await request(`${worldUrl}/control/${service}/requests`, 'GET')).json();
    },

    /** The names of all services that have received requests; "chains" stands for the nodes. */
    async readAskedServices(): Promise<string[]> {
      return (await (await request(`${worldUrl}/control`, 'GET')).json()).asked;
    },

    async forgetRequests(service: string): Promise<void> {
      await request(`${worldUrl}/control/${service}/requests`, 'DELETE');
    },
  };
}

/** A recorded request. Chains have `network` and `body`; back ends have the other fields too. */
export type RecordedRequest = {
  at: number;
  body?: unknown;
  network?: string;
  method?: string;
  path?: string;
  query?: Record<string, string>;
  headers?: Record<string, string>;
};

async function request(url: string, method: string, body?: unknown): Promise<Response> {
  const response = await fetch(url, {
    method,
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(body),
  });
  if (!response.ok) throw new Error((await response.json()).error);
  return response;
}
