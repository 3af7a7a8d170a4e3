import type { BlockRhythm } from './chain/node';

/** Changes a running local world from a test, in Node or in the browser. */
export function controlWorld(worldUrl: string) {
  const change = (service: string, wishes: object) => request(`${worldUrl}/control/${service}`, 'POST', wishes);
  return {
    setScenario: (backend: string, scenario: string) => change(backend, { scenario }),

    /** `network`: its name for the node provider's door to it, a chain id for the chain itself, none for all doors. */
    setChainScenario: (wishes: { network?: string; scenario: string }) => change('chains', wishes),

    setBlocks: ({ chainId, blocks }: { chainId: number; blocks: BlockRhythm }) =>
      change('chains', { network: String(chainId), blocks }),

    /** The latest requests to a back end, or to all `chains`, the oldest first. */
    async readRequests(service: string): Promise<RecordedRequest[]> {
      return (await request(`${worldUrl}/control/${service}/requests`, 'GET')).json();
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

async function request(url: string, method: string, body?: object): Promise<Response> {
  const response = await fetch(url, {
    method,
    headers: { 'content-type': 'application/json' },
    body: body && JSON.stringify(body),
  });
  if (!response.ok) throw new Error(`${url}: ${await response.text()}`);
  return response;
}
