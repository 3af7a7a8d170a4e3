import type { ServerResponse } from 'node:http';
import { setTimeout as wait } from 'node:timers/promises';
import type { Answer, Backend, BackendRequest, Surroundings } from './backends/backend';
import { RequestError, sendJson, toPayload } from './http';
import type { Upgrade } from './lines/acceptSocket';
import { answerUnder, conditions, type ScenarioChoice, SLOW_MS, scenarioFor } from './lines/conditions';
import { OpenLine } from './lines/OpenLine';
import type { Recorder } from './recorder';

export type BackendTable = Record<string, () => Promise<(world: Surroundings) => Backend>>;

/** Runs all stand-ins, each with its current scenario and its open connections. */
export class BackendHost {
  readonly #table: BackendTable;
  readonly #loadSurroundings: () => Promise<Surroundings>;
  readonly #recorder: Recorder;
  readonly #choices = new Map<string, ScenarioChoice>();
  readonly #openLines = new Map<OpenLine, string>();

  constructor({ table, loadSurroundings, recorder }: BackendHostOptions) {
    this.#table = table;
    this.#loadSurroundings = loadSurroundings;
    this.#recorder = recorder;
  }

  get names(): string[] {
    return Object.keys(this.#table);
  }

  async load(name: string): Promise<Backend> {
    this.#assertKnown(name);
    const [create, world] = await Promise.all([this.#table[name]!(), this.#loadSurroundings()]);
    return world.use(create);
  }

  scenarioOf(name: string): string {
    this.#assertKnown(name);
    return this.#choices.get(name)?.scenario ?? 'normal';
  }

  async scenariosOf(name: string): Promise<string[]> {
    return [...Object.keys((await this.load(name)).scenarios), ...conditions];
  }

  async setScenario(name: string, choice: ScenarioChoice): Promise<void> {
    const scenarios = await this.scenariosOf(name);
    if (!scenarios.includes(choice.scenario)) {
      throw new RequestError(400, `"${name}" has no scenario "${choice.scenario}", only ${scenarios.join(', ')}`);
    }
    this.#choices.set(name, choice);
    for (const line of this.#openLines.keys()) line.survives();
  }

  /** The scenarios that are switched on. */
  describe(): object {
    return { scenarios: Object.fromEntries(this.#choices) };
  }

  /** Cuts the sockets and streamed answers of one stand-in, or of all. */
  dropSockets(name?: string): void {
    if (name !== undefined) this.#assertKnown(name);
    for (const [line, owner] of this.#openLines) if (owner === (name ?? owner)) line.cut();
  }

  async answer({ name, request, isPage }: Call & { isPage: boolean }, response: ServerResponse): Promise<void> {
    const scenario = this.#receive({ name, request });
    await answerUnder(scenario, response, async () => {
      const { scenarios, pages } = await this.load(name);
      const respond = isPage ? pages : (scenarios[scenario] ?? scenarios.normal);
      if (!respond) throw new RequestError(404, `"${name}" has no pages`);
      const answer = await respond(request);
      return () => this.#send({ name, request }, answer, response);
    });
  }

  async connect({ name, request }: Call, upgrade: Upgrade): Promise<void> {
    const scenario = this.#receive({ name, request });
    const line = this.#open({ name, request }, () => upgrade.connection.destroy());
    if (scenario === 'failing') throw new RequestError(503, 'The service is unavailable');
    if (scenario === 'down') return line.cut();
    // Keep reading: otherwise a closed connection would go unnoticed.
    if (scenario === 'silent') return void upgrade.connection.on('end', line.cut).resume();
    if (scenario === 'slow') await wait(SLOW_MS, undefined, { ref: false });

    const [{ onSocket }, { acceptSocket }] = await Promise.all([this.load(name), import('./lines/acceptSocket')]);
    if (!onSocket) throw new RequestError(404, `"${name}" takes no sockets`);
    await acceptSocket({
      upgrade,
      line,
      take: (socket) => onSocket(socket, request),
      record: (body) => this.#recorder.add(name, { method: 'MESSAGE', path: request.path, body }),
    });
  }

  /** Records a request and returns the scenario that answers it. */
  #receive({ name, request }: Call): string {
    this.#assertKnown(name);
    const { method, path, query, headers, body } = request;
    this.#recorder.add(name, { method, path, query, headers, body });
    return scenarioFor(this.#choices.get(name), request);
  }

  async #send(call: Call, { status = 200, headers = {}, body }: Answer, response: ServerResponse): Promise<void> {
    for (const [header, value] of Object.entries(headers)) response.setHeader(header, value);
    if (isStream(body)) {
      const line = this.#open(call, () => response.destroy());
      response.writeHead(status).flushHeaders();
      for await (const piece of body) {
        if (response.destroyed) return;
        const bytes = Buffer.from(toPayload(piece));
        await line.send(bytes, () => response.write(bytes));
      }
      await line.send(Buffer.alloc(0), () => response.end());
    } else if (body === undefined || typeof body === 'string' || body instanceof Uint8Array) {
      response.writeHead(status).end(body);
    } else {
      sendJson(response, status, body);
    }
  }

  #open({ name, request: { path, signal } }: Call, cut: () => void): OpenLine {
    const line = new OpenLine((bytes) => scenarioFor(this.#choices.get(name), { path, bytes }), cut);
    if (!signal.aborted) this.#openLines.set(line, name);
    signal.addEventListener('abort', () => this.#openLines.delete(line));
    return line;
  }

  #assertKnown(name: string): void {
    if (!Object.hasOwn(this.#table, name)) {
      throw new RequestError(404, `There is no stand-in "${name}", only ${this.names.join(', ')}`);
    }
  }
}

type BackendHostOptions = { table: BackendTable; loadSurroundings(): Promise<Surroundings>; recorder: Recorder };
type Call = { name: string; request: BackendRequest };

function isStream(body: unknown): body is AsyncIterable<unknown> {
  return typeof body === 'object' && body !== null && Symbol.asyncIterator in body;
}
