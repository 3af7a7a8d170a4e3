import { Agent, type IncomingMessage, type ServerResponse, request as send } from 'node:http';
import { buffer } from 'node:stream/consumers';
import type { Clock } from '../Clock';
import { parseBody, RequestError, sendJson } from '../http';
import { answerUnder, conditions, type ScenarioChoice, scenarioFor } from '../lines/conditions';
import { networks, toChainId } from './networks';
import { type BlockRhythm, type ChainNode, startChainNode } from './node';
import { rpc } from './rpc';

export const chainScenarios: readonly string[] = ['normal', 'wrong', ...conditions];

const PROVIDER = 'provider';

/**
 * All local chains. Each has its own node, which starts with the first request. The node provider's endpoint and the
 * chain itself have separate scenarios, so that one can be down while the other answers.
 */
export class Chains {
  readonly #nodes = new Map<number, Promise<ChainNode>>();
  readonly #scenarios = new Map<string, ScenarioChoice>();
  /** For each chain id, the first block after the initial state was set up. */
  readonly #firstBlocks = new Map<number, bigint>();
  readonly #agent = new Agent({ keepAlive: true });
  readonly #blocks: BlockRhythm;
  readonly #clock: Clock;
  #isStopped = false;

  constructor({ blocks, clock }: { blocks: BlockRhythm; clock: Clock }) {
    this.#clock = clock;
    this.#blocks = blocks;
  }

  /**
   * `network` is a name for the provider's endpoint of that network, a chain id for the chain itself, or undefined
   * for all endpoints.
   */
  setScenario({ network, scenario, only }: ScenarioChoice & { network?: string }): void {
    if (!chainScenarios.includes(scenario)) {
      throw new RequestError(400, `A chain has no scenario "${scenario}", only ${chainScenarios.join(', ')}`);
    }
    if (network === undefined) {
      for (const { name } of networks) this.#scenarios.delete(name);
    } else if (!toChainId(network)) {
      throw unknownNetwork(network);
    }
    this.#scenarios.set(network ?? PROVIDER, { scenario, only });
  }

  async setBlocks({ network, blocks }: { network: string; blocks: BlockRhythm }): Promise<void> {
    const node = await this.#startedNode(network);
    await node.setBlocks(blocks);
  }

  /** Whether a chain is running. One that isn't still has its initial state. */
  hasStarted(chainId: number): boolean {
    return this.#nodes.has(chainId);
  }

  listOpen(): { chainId: number; firstBlock: bigint }[] {
    return [...this.#firstBlocks].map(([chainId, firstBlock]) => ({ chainId, firstBlock }));
  }

  /** Makes every running chain mine a block at the simulated time. */
  async followClock(): Promise<void> {
    await Promise.all([...this.#nodes.values()].map(async (node) => this.#mineAtWorldTime((await node).url)));
  }

  /** The active scenarios, and the address of each running node. */
  async describe(): Promise<object> {
    const nodes = await Promise.all(
      [...this.#nodes].map(async ([chainId, node]) => [chainId, (await node.catch(() => undefined))?.url]),
    );
    return { scenarios: Object.fromEntries(this.#scenarios), nodes: Object.fromEntries(nodes) };
  }

  /** Forwards a JSON-RPC request, through the provider's endpoint if `network` is a name. */
  async answer({ network, body, response }: ChainRequest): Promise<void> {
    const chainId = toChainId(network);
    if (!chainId) throw unknownNetwork(network);
    const isByName = network !== String(chainId);
    const places = isByName ? [String(chainId), network, PROVIDER] : [network];
    const scenarios = places.map((place) => scenarioFor(this.#scenarios.get(place), { bytes: body }));
    const scenario = scenarios.find((name) => name !== 'normal') ?? 'normal';

    if (scenario === 'wrong') sendJson(response, 200, answerWrongly(parseBody(body)));
    else await answerUnder(scenario, response, () => this.#ask({ network, body, response }));
  }

  /**
   * Forwards a JSON-RPC request regardless of the scenario, so that tests can use a chain that is down for the
   * wallet.
   */
  async answerAsIs(request: ChainRequest): Promise<void> {
    (await this.#ask(request))();
  }

  async stop(): Promise<void> {
    this.#isStopped = true;
    this.#agent.destroy();
    await Promise.all([...this.#nodes.values()].map((node) => node.then(({ stop }) => stop()).catch(() => {})));
  }

  /** Asks the node, and returns a function that forwards its answer. */
  async #ask({ network, body, response }: ChainRequest): Promise<() => void> {
    const { url } = await this.#startedNode(network);
    const answer = await new Promise<IncomingMessage>((resolve, reject) => {
      const headers = { 'content-type': 'application/json', 'content-length': body.length };
      send(url, { method: 'POST', agent: this.#agent, headers })
        .on('error', () => reject(new RequestError(502, `The node of ${network} has ended`)))
        .on('response', resolve)
        .end(body);
    });
    const bytes = await buffer(answer);
    return () => void response.writeHead(answer.statusCode ?? 502, { 'content-type': 'application/json' }).end(bytes);
  }

  async #mineAtWorldTime(nodeUrl: string): Promise<void> {
    await rpc(nodeUrl, 'evm_setTime', [Math.floor(this.#clock.now() / 1000)]);
    await rpc(nodeUrl, 'evm_mine');
  }

  #startedNode(network: string): Promise<ChainNode> {
    const chainId = toChainId(network);
    if (!chainId) throw unknownNetwork(network);
    const known = this.#nodes.get(chainId);
    if (known) return known;
    if (this.#isStopped) throw new RequestError(503, 'The local world has stopped');
    const node = this.#startNode(chainId);
    this.#nodes.set(chainId, node);
    // The next request starts the node again.
    node.catch(() => this.#nodes.delete(chainId));
    return node;
  }

  async #startNode(chainId: number): Promise<ChainNode> {
    // Load this while the first node starts: the server itself must start quickly.
    const [node, { prepareChain }] = await Promise.all([startChainNode(chainId), import('./prepareChain')]);
    try {
      if (this.#clock.hasMoved) await this.#mineAtWorldTime(node.url);
      await prepareChain({ url: node.url, chainId });
      await node.setBlocks(this.#blocks);
      this.#firstBlocks.set(chainId, BigInt(String(await rpc(node.url, 'eth_blockNumber'))) + 1n);
      return node;
    } catch (error) {
      await node.stop();
      throw error;
    }
  }
}

type ChainRequest = { network: string; body: Buffer; response: ServerResponse };

function unknownNetwork(network: string): RequestError {
  const names = networks.map(({ name }) => name).join(', ');
  return new RequestError(404, `There is no network "${network}". Use a decimal chain id or one of ${names}`);
}

function answerWrongly(question: unknown): unknown {
  if (Array.isArray(question)) return question.map(answerWrongly);
  const id = typeof question === 'object' && question !== null && 'id' in question ? question.id : null;
  return { jsonrpc: '2.0', id, result: 'not what was asked for' };
}
