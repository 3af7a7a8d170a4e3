/*
 * Routes control requests by the service and step in their path. Without a service it describes
 * the whole world; otherwise it reads or clears recorded requests, sends a raw answer through a
 * chain, runs a panel's command, or sets a scenario or block rhythm. The order of the checks
 * matters, since the earlier branches claim some steps before the general command branch sees
 * them.
 */
import type { ServerResponse } from 'node:http';
import * as v from 'valibot';
import type { BackendRequest, Panel } from './backends/backend';
import { readInput } from './backends/readInput';
import { blockRhythms } from './chain/node';
import { createWorldPanel } from './createWorldPanel';
import { RequestError, sendJson } from './http';
import type { WorldParts } from './WorldParts';

const ChoiceSchema = v.object({ scenario: v.string(), only: v.optional(v.string()) });
/**
 * Chain ids may come as numbers: 10 and "10" both become "10".
 */
const NetworkSchema = v.pipe(v.union([v.string(), v.number()]), v.transform(String));
/**
 * Both objects are strict, so a body that mixes a scenario with blocks is refused, and the
 * presence of blocks tells the two wishes apart.
 */
const ChainWishSchema = v.union([
  v.strictObject({ ...ChoiceSchema.entries, network: v.optional(NetworkSchema) }),
  v.strictObject({ network: NetworkSchema, blocks: v.picklist(blockRhythms) }),
]);

/** Serves /control, by which tests and people change the local back ends while the wallet runs. */
export async function control(world: WorldParts, request: BackendRequest, response: ServerResponse): Promise<void> {
  const { chains, backends, recorder, clock } = world;
  const { method, body, bytes } = request;
  const [, service, step] = request.path.split('/');
  if (!service) {
    return sendJson(response, 200, {
      now: clock.now(),
      asked: recorder.names(),
      backends: backends.describe(),
      chains: await chains.describe(),
    });
  }
  // This stands before the POST check because reading and clearing use other methods. It also
  // means that a command named "requests" can't be reached.
  if (step === 'requests') {
    if (method === 'DELETE') recorder.clear(service);
    return sendJson(response, 200, recorder.read(service));
  }
  if (method !== 'POST') throw new RequestError(405, 'Scenarios and commands come by POST');

  // For chains the step is a network, not a command, so this must precede the next line. The body
  // is passed on as bytes, unparsed.
  if (service === 'chains' && step) return chains.answerAsIs({ network: step, body: bytes, response });
  if (step) return sendJson(response, 200, { result: await runCommand(world, { service, name: step, body }) });
  if (service === 'chains') {
    const wish = readInput(ChainWishSchema, body);
    if ('blocks' in wish) await chains.setBlocks(wish);
    else chains.setScenario(wish);
  } else {
    await backends.setScenario(service, readInput(ChoiceSchema, body));
  }
  response.writeHead(204).end();
}

async function runCommand(
  world: WorldParts,
  { service, name, body }: { service: string; name: string; body: unknown },
) {
  const { commands = {} }: Panel = service === 'world' ? createWorldPanel(world) : await world.backends.load(service);
  // Object.hasOwn keeps inherited names such as "toString" from counting as commands.
  const command = Object.hasOwn(commands, name) ? commands[name] : undefined;
  if (!command) {
    throw new RequestError(404, `"${service}" has no command "${name}", only [${Object.keys(commands).join(', ')}]`);
  }
  // A missing body counts as an empty object, which suits commands whose inputs are all optional.
  return command.run(readInput(command.input, body ?? {}));
}
