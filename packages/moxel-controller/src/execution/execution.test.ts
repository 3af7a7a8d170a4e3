import {
  createEngineStream,
  JsonRpcEngine,
  type ObjectStream,
  pipeline,
  setupMultiplex,
} from '@nembra/json-rpc-engine';
import type { ExecutionServiceActions, ExecutionServiceEvents } from '@nembra/moxel-utils';
import { createWorkerSandboxes, TestRootMessenger } from '@nembra/test-kit';
import { expect, it, onTestFinished, vi } from 'vitest';
import { WebViewExecutionService } from './WebViewExecutionService';

const id = 'npm:lamp';
const endowments = ['moxel', 'setTimeout'];

function startService({ startLimitMs, isSilent }: { startLimitMs?: number; isSilent?: boolean } = {}) {
  const root = new TestRootMessenger<ExecutionServiceActions, ExecutionServiceEvents>();
  const sandboxes = createWorkerSandboxes();
  const engine = new JsonRpcEngine();
  engine.push(({ method }, response, _next, end) => {
    if (isSilent) return;
    response.result = `${method} answered`;
    end();
  });
  const setupMoxelProvider = (_moxelId: string, connection: ObjectStream) => {
    const stream = setupMultiplex(connection).createStream('nembra-provider');
    const engineStream = createEngineStream({ engine });
    pipeline([stream, engineStream, stream], () => undefined);
  };
  const service = new WebViewExecutionService({
    messenger: root.createChild('ExecutionService'),
    setupMoxelProvider,
    startLimitMs,
    ...sandboxes,
  });
  onTestFinished(() => service.destroy());
  const execute = (sourceCode: string, names = endowments) =>
    root.call('ExecutionService:executeMoxel', { moxelId: id, sourceCode, endowments: names });
  const ask = (method: string, params?: object) =>
    root.call('ExecutionService:handleMoxelRequest', id, {
      origin: 'https://dapp.test',
      handler: 'onRpcRequest',
      request: { method, params: params as never },
    });
  return { root, sandboxes, service, execute, ask };
}

it('runs a Moxel that answers, calls the wallet, fails, and ends with its sandbox', async () => {
  const { root, sandboxes, execute, ask } = startService();
  const told: string[] = [];
  root.subscribe('ExecutionService:outboundRequest', () => told.push('asks'));
  root.subscribe('ExecutionService:outboundResponse', () => told.push('answered'));
  await execute(`exports.onRpcRequest = async ({ origin, request }) => {
    if (request.method === 'fail') throw Object.assign(new Error('No light'), { code: 7, data: { lamp: 1 } });
    if (request.method === 'nonsense') return { big: 1n };
    return [origin, request.params, await moxel.request({ method: 'moxel_getLocale' })];
  };`);
  // In an object literal, this key would set the prototype.
  const params = JSON.parse('{"__proto__":{"isOn":true}}');
  expect(JSON.stringify(await ask('shine', params))).toBe(
    '["https://dapp.test",{"__proto__":{"isOn":true}},"moxel_getLocale answered"]',
  );
  expect(told).toEqual(['asks', 'answered']);
  await expect(ask('fail')).rejects.toMatchObject({ code: 7, message: 'No light', data: { lamp: 1 } });
  await expect(ask('nonsense')).rejects.toThrow('BigInt');

  const open = ask('shine');
  await root.call('ExecutionService:terminateMoxel', id);
  await expect(open).rejects.toThrow('The connection has ended.');
  await expect(ask('shine')).rejects.toThrow('is not running');
  expect(sandboxes.running()).toEqual([]);
});

it.each([
  { name: 'throws at once', source: 'throw new Error("dark")', error: 'dark' },
  { name: 'never comes to its end', source: 'for (;;);', error: 'did not start in time' },
  { name: 'asks for what does not exist', source: '', names: ['window'], error: 'There is no endowment "window"' },
])('leaves no sandbox of a Moxel that $name', async ({ source, names, error }) => {
  const { sandboxes, execute } = startService({ startLimitMs: 1_500 });
  await expect(execute(source, names)).rejects.toThrow(error);
  expect(sandboxes.running()).toEqual([]);
});

it('ends a start when its sandbox is removed, runs the next one, and starts nothing after it was destroyed', async () => {
  const { root, sandboxes, service, execute, ask } = startService();
  // On a fast machine, a start that ends by itself is over before the test looks a second time.
  const stopped = expect(execute('for (;;);')).rejects.toThrow('was stopped');
  await vi.waitFor(() => expect(sandboxes.running()).toEqual([id]));
  await root.call('ExecutionService:terminateMoxel', id);
  const next = execute('exports.onRpcRequest = () => "on";');
  await stopped;
  await next;
  expect(await ask('shine')).toBe('on');
  service.destroy();
  await expect(execute('')).rejects.toThrow('was stopped');
  expect(sandboxes.running()).toEqual([]);
});

it('stops a Moxel that sends endless requests', async () => {
  const { root, execute } = startService({ isSilent: true });
  const hear = vi.fn();
  root.subscribe('ExecutionService:unhandledError', hear);
  await execute('for (let count = 0; count < 1001; count += 1) void moxel.request({ method: "moxel_dialog" });');
  await vi.waitFor(() => expect(hear).toHaveBeenCalledWith(id, expect.objectContaining({ code: -32005 })));
});

it('reports an error outside of any request', async () => {
  const { root, execute } = startService();
  const hear = vi.fn();
  root.subscribe('ExecutionService:unhandledError', hear);
  await execute('setTimeout(() => { throw new Error("late"); }, 1)');
  await vi.waitFor(() => expect(hear).toHaveBeenCalledWith(id, expect.objectContaining({ message: 'late' })));
});
