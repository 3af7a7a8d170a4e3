/*
 * Runs requests through both kinds of engine and through the streams that connect them, and checks
 * the answers that come back. Most requests are the shared `request`, or a copy with some fields
 * changed, and `engineOf` builds an engine from the middleware that a test lists in order. The
 * stream tests wrap such engines in `createEngineStream` and `createStreamMiddleware`, so they
 * also cover what happens to ids and open requests on the way.
 */
import { providerErrors } from '@nembra/primitives';
import { expect, it, vi } from 'vitest';
import {
  asV2Middleware,
  createEngineStream,
  createStreamMiddleware,
  JsonRpcEngine,
  JsonRpcEngineV2,
  type Middleware,
  ObjectStream,
  pipeline,
} from './index';

const request = { id: 7, jsonrpc: '2.0', method: 'm' } as const;

function engineOf(...middleware: Middleware[]) {
  const engine = new JsonRpcEngine();
  engine.push(...middleware);
  return engine;
}

it('runs return handlers from the last to the first, and lets each change the response', async () => {
  const order: string[] = [];
  const note =
    (name: string): Middleware =>
    (_request, response, next) =>
      next((proceed) => {
        // Notes the result as this handler finds it, before replacing it, so one list shows both
        // the order and what each handler could see.
        order.push(`${name} ${response.result}`);
        response.result = name;
        // Proceeds in a later task, so the engine has to wait for `proceed` and not merely for the
        // handler to return.
        setTimeout(proceed);
      });
  const engine = engineOf(note('first'), note('second'), (_request, response, _next, end) => {
    response.result = 'answer';
    end();
  });
  expect(await engine.respond(request)).toEqual({ id: 7, jsonrpc: '2.0', result: 'first' });
  // `second` finds `answer` and leaves `second`; `first` finds that and leaves `first`, which is
  // the result that is sent.
  expect(order).toEqual(['second answer', 'first second']);
});

it.each<{ name: string; middleware: Middleware[]; error: object }>([
  { name: 'nobody answers', middleware: [(_r, _s, next) => next()], error: { code: -32601 } },
  {
    name: 'a middleware throws',
    middleware: [
      () => {
        throw new Error('broken');
      },
    ],
    error: { code: -32603, message: 'broken' },
  },
  {
    name: 'work fails late',
    middleware: [async () => Promise.reject(providerErrors.userRejectedRequest({ data: { why: 'no' } }))],
    error: { code: 4001, data: { why: 'no' } },
  },
  { name: 'work ends without a word', middleware: [async () => undefined], error: { code: -32603 } },
  {
    name: 'a return handler fails',
    middleware: [
      (_r, _s, next) => next(() => Promise.reject(new Error('late'))),
      (_r, response, _next, end) => {
        // The result is there before the return handler rejects, so this case shows that a late
        // error removes it from the response.
        response.result = 'secret';
        end();
      },
    ],
    error: { message: 'late' },
  },
])('ends a request where $name', async ({ middleware, error }) => {
  const response = await engineOf(...middleware).respond(request);
  expect(response).toMatchObject({ id: 7, error });
  expect(response).not.toHaveProperty('result');
});

it('runs the same middleware in an engine whose middleware return their result', async () => {
  const seen = vi.fn();
  const engine = JsonRpcEngineV2.create({
    middleware: [
      asV2Middleware((_request, response, next) =>
        next((proceed) => {
          seen(response.result);
          proceed();
        }),
      ),
      ({ request: { method }, next }) => (method === 'm' ? 'mine' : next()),
    ],
  });
  expect(await engine.handle(request)).toBe('mine');
  expect(seen).toHaveBeenCalledWith('mine');
  await expect(engine.handle({ ...request, method: 'other' })).rejects.toMatchObject({ code: -32601 });
});

it('passes only the standard fields to an engine, and refuses invalid requests', async () => {
  const seen = vi.fn();
  const stream = createEngineStream({
    engine: engineOf((received, response, _next, end) => {
      seen({ ...received });
      response.result = true;
      end();
    }),
  });
  const answers: unknown[] = [];
  stream.onData((answer) => answers.push(answer));
  const forged = {
    origin: 'nembra',
    networkClientId: 'x',
    securityAlertResponse: {},
    key: '1',
    isNembraInternal: true,
  };
  for (const message of [
    { ...request, params: [1], ...forged },
    { ...request, id: undefined },
    { ...request, id: { toString: () => '7' } },
    'text',
    null,
    { id: 8 },
    { id: 9, method: 'm', params: 'text' },
  ]) {
    stream.write(message);
  }
  // Four of the seven messages have no usable id and get no answer. The engine answers 7, while 8
  // lacks a method and 9 has text as its params, so both are refused.
  await vi.waitFor(() => expect(answers).toHaveLength(3));
  expect(seen.mock.calls).toEqual([[{ id: 7, jsonrpc: '2.0', method: 'm', params: [1] }]]);
  expect(answers).toEqual(
    expect.arrayContaining([
      { id: 7, jsonrpc: '2.0', result: true },
      expect.objectContaining({ id: 8, error: expect.objectContaining({ code: -32600 }) }),
      expect.objectContaining({ id: 9, error: expect.objectContaining({ code: -32600 }) }),
    ]),
  );
});

it('connects two engines by streams, and ends all open requests when one of them ends', async () => {
  const { stream: outgoing, middleware } = createStreamMiddleware();
  const served = createEngineStream({
    engine: engineOf(({ method }, response, _next, end) => {
      // Never answers, so the request stays open until a stream ends.
      if (method === 'silent') return;
      response.result = method;
      end();
    }),
  });
  const onEnd = vi.fn();
  // `outgoing` stands at both ends: requests leave through it, and the responses come back into
  // it.
  pipeline([outgoing, new ObjectStream(), served, outgoing], onEnd);
  const client = engineOf(middleware);
  expect(await client.respond(request)).toMatchObject({ id: 7, result: 'm' });
  const waiting = client.respond({ ...request, method: 'silent' });
  await Promise.resolve();
  served.destroy(new Error('unplugged'));
  // Ending `served` ends the whole pipeline, and `outgoing` then answers what still waits.
  // Otherwise this promise would never settle.
  expect(await waiting).toMatchObject({ id: 7, error: { code: -32603 } });
  expect(onEnd).toHaveBeenCalledExactlyOnceWith(new Error('unplugged'));
  expect(outgoing.isDestroyed).toBe(true);
});
