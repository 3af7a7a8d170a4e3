/*
 * Checks that `takeTurn` keeps out other processes as well as other callers in the same one, and
 * gives up on a port held by something else. Each test uses a free port, so a real holder of the
 * usual one does not disturb it.
 */
import { once } from 'node:events';
import { createServer } from 'node:net';
import { expect, it, onTestFinished, vi } from 'vitest';
import { freePort, start } from './processes';
import { takeTurn } from './takeTurn';

it('waits for the holder, and goes on when that is killed', async () => {
  const port = await freePort();
  const script = `import { takeTurn } from './tools/lib/takeTurn.ts';
    await takeTurn({ port: ${port} }); console.log('held'); setTimeout(() => {}, 120000);`;
  const holder = start('node', ['--import', 'tsx', '--input-type=module', '--eval', script]);
  onTestFinished(() => void holder.kill('SIGKILL'));
  // The child prints only once it has the turn, so the call below surely comes second.
  await once(holder.stdout!, 'data');

  const onWait = vi.fn();
  // `onTurn` gets the release function and hands it to `onTestFinished`, which frees the port.
  const onTurn = vi.fn(onTestFinished);
  const turn = takeTurn({ port, onWait }).then(onTurn);
  await vi.waitFor(() => expect(onWait).toHaveBeenCalledWith(process.cwd()));
  expect(onTurn).not.toHaveBeenCalled();

  holder.kill('SIGKILL');
  await turn;
});

it('lets one in at a time', async () => {
  const port = await freePort();
  const steps: string[] = [];
  const work = async () => {
    const release = await takeTurn({ port });
    steps.push('in');
    await new Promise((resolve) => setTimeout(resolve, 50));
    steps.push('out');
    release();
  };
  await Promise.all([work(), work(), work()]);
  // Two holders at once would put one `in` right after another.
  expect(steps).toEqual(['in', 'out', 'in', 'out', 'in', 'out']);
});

it('does not wait for another program on its port', async () => {
  const port = await freePort();
  // `hello` is not the greeting, so three tries in a row count as strangers.
  const stranger = createServer((socket) => socket.on('error', () => undefined).write('hello'));
  await once(stranger.listen(port, '127.0.0.1'), 'listening');
  onTestFinished(() => void stranger.close());
  await expect(takeTurn({ port })).resolves.toBeTypeOf('function');
});
