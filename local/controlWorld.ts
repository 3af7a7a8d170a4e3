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

/** Changes a running local world from a test, in Node or in the browser. */
export function controlWorld(worldUrl: string) {
  const change = (service: string, wishes: unknown) => request(`${worldUrl}/control/${service}`, 'POST', wishes);
  return {
    /** With `only`, for the requests whose path or body holds that text. */
    setScenario: (backend: string, scenario: string, { only }: { only?: string } = {}) =>
      change(backend, { scenario, only }),

    /** `network`: its name for the node provider's door to it, a chain id for the chain itself, none for all doors. */
    setChainScenario: (wishes: { network?: string; scenario: string; only?: string }) => change('chains', wishes),

    setBlocks: ({ chainId, blocks }: { chainId: number; blocks: BlockRhythm }) =>
      change('chains', { network: String(chainId), blocks }),

    /** A command that a stand-in declares, or the "world" itself. */
    async run<Service extends keyof Commands, Name extends keyof Commands[Service] & string>(
      service: Service,
      name: Name,
      input: InputOf<Commands[Service][Name]>,
    ): Promise<ResultOf<Commands[Service][Name]>> {
      return (await (await change(`${service}/${name}`, input)).json()).result;
    },

    /** The latest requests to a back end, or to all `chains`, the oldest first. A socket's are of the method "MESSAGE". */
    async readRequests(service: string): Promise<RecordedRequest[]> {
      return (await request(`${worldUrl}/control/${service}/requests`, 'GET')).json();
    },

    /** The names of all that have been asked for anything; "chains" stands for the nodes. */
    async readAskedServices(): Promise<string[]> {
      return (await (await request(`${worldUrl}/control`, 'GET')).json()).asked;
    },

    async forgetRequests(service: string): Promise<void> {
      await request(`${worldUrl}/control/${service}/requests`, 'DELETE');
    },
  };
}

/** `network` for a chain, the other fields besides `body` for a back end. */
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
