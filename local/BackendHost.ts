import type { ServerResponse } from 'node:http';
import { backends } from './backends';
import type { Backend, BackendRequest, Surroundings } from './backends/backend';
import { conditions, meetCondition } from './conditions';
import { RequestError, sendJson } from './http';

/** The stand-in back ends of one world, each with the scenario that it plays now. */
export class BackendHost {
  readonly #backends: Map<string, { backend: Backend; scenario: string }>;

  constructor(surroundings: Surroundings) {
    this.#backends = new Map(
      Object.entries(backends).map(([name, create]) => [name, { backend: create(surroundings), scenario: 'normal' }]),
    );
  }

  setScenario(name: string, scenario: string): void {
    const entry = this.#find(name);
    const scenarios = scenariosOf(entry.backend);
    if (!scenarios.includes(scenario)) {
      throw new RequestError(400, `"${name}" has no scenario "${scenario}", only ${scenarios.join(', ')}`);
    }
    entry.scenario = scenario;
  }

  describe(): object {
    return Object.fromEntries(
      [...this.#backends].map(([name, { backend, scenario }]) => [name, { scenario, scenarios: scenariosOf(backend) }]),
    );
  }

  async answer(name: string, request: BackendRequest, response: ServerResponse): Promise<void> {
    const { backend, scenario } = this.#find(name);
    if (await meetCondition(scenario, response)) return;
    const respond = backend[scenario] ?? backend.normal;
    const { status = 200, headers = {}, body } = await respond(request);
    for (const [header, value] of Object.entries(headers)) response.setHeader(header, value);
    if (body === undefined || typeof body === 'string' || body instanceof Uint8Array)
      response.writeHead(status).end(body);
    else sendJson(response, status, body);
  }

  #find(name: string) {
    const entry = this.#backends.get(name);
    if (!entry)
      throw new RequestError(404, `There is no back end "${name}", only ${[...this.#backends.keys()].join(', ')}`);
    return entry;
  }
}

function scenariosOf(backend: Backend): string[] {
  return [...Object.keys(backend), ...conditions];
}
