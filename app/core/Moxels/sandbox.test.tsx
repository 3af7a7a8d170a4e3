/*
 * Runs real Moxel code in browser frames to check the walls around it. The tests draw the host
 * component first, because the service creates its pages through sandboxHost, which needs
 * something mounted to draw them. One test tries to get from a Moxel to the globals of its page,
 * one checks the page's network access, and one checks that Moxels share no state, that an endless
 * loop harms no neighbour and that ended frames disappear.
 */
import { type ExecutionServiceMessenger, WebViewExecutionService } from '@nembra/moxel-controller';
import { DEFAULT_ENDOWMENTS, type ExecutionServiceActions, type ExecutionServiceEvents } from '@nembra/moxel-utils';
import { TestRootMessenger } from '@nembra/test-kit';
import { expect, it, onTestFinished, vi } from 'vitest';
import { render } from 'vitest-browser-react';
import { worldUrl } from '~/test/worldUrl';
import { MoxelsExecutionWebView, sandboxHost } from './index';

async function startService() {
  const { container } = await render(<MoxelsExecutionWebView />);
  // Counts the frames anew at each call, so a test can watch them come and go.
  return { ...createService(), frames: () => container.querySelectorAll('iframe').length };
}

/**
 * Without a limit, the service applies its own time for starting. Every service made here draws
 * through the same host component, even one made later with a shorter limit.
 */
function createService(startLimitMs?: number) {
  const root = new TestRootMessenger<ExecutionServiceActions, ExecutionServiceEvents>();
  const messenger: ExecutionServiceMessenger = root.createChild('ExecutionService');
  const service = new WebViewExecutionService({
    messenger,
    startLimitMs,
    setupMoxelProvider: () => undefined,
    ...sandboxHost,
  });
  // Runs after a failed test too, so no sandbox stays behind for the next one.
  onTestFinished(() => service.destroy());
  return {
    execute: (moxelId: string, sourceCode: string, more: string[] = []) =>
      service.executeMoxel({ moxelId, sourceCode, endowments: [...DEFAULT_ENDOWMENTS, ...more] }),
    ask: (moxelId: string, method = '') =>
      service.handleMoxelRequest(moxelId, { origin: 'nembra', handler: 'onRpcRequest', request: { method } }),
    stop: (moxelId: string) => service.terminateMoxel(moxelId),
  };
}

/** Every known way to escape from a compartment. Each one returns what it has found, or throws. */
const WAYS_OUT = {
  itself: 'globalThis',
  thisOfFunction: '(function () { return this; })()',
  functionConstructor: '(function () {}).constructor("return this")()',
  asyncConstructor: '(async () => {}).constructor("return this")()',
  indirectEval: '(0, eval)("this")',
  thisOfTimer: 'new Promise((resolve) => setTimeout(function () { resolve(this); }, 1))',
  textForTimer: 'setTimeout("postMessage(1)")',
  thisOfMicrotask: 'new Promise((resolve) => queueMicrotask(function () { resolve(this); }))',
  constructorOfUrl: 'URL.constructor("return this")()',
  constructorOfCrypto: 'crypto.subtle.constructor.constructor("return this")()',
  constructorOfWrapped: 'moxel.request.constructor("return this")()',
  signal: `new Promise((resolve) => {
    const control = new AbortController();
    control.signal.onabort = function (event) { resolve(this.parent ?? event.view ?? event.target.parent ?? event.currentTarget?.parent); };
    control.abort();
  })`,
  // The browser uses its global object if the target is missing.
  unnamedTarget: `new Promise((resolve) => {
    const { addEventListener, dispatchEvent } = Object.getPrototypeOf(AbortSignal.prototype);
    const control = new AbortController();
    control.signal.onabort = ({ constructor: Event }) => {
      addEventListener.call(undefined, 'found', (event) => resolve(event.currentTarget));
      dispatchEvent.call(undefined, new Event('found'));
    };
    control.abort();
    setTimeout(resolve, 100);
  })`,
  stack: `(() => { Error.prepareStackTrace = (_, calls) => calls[0].getThis(); return new Error().stack; })()`,
  errorOfPage:
    '(() => { try { atob("*"); } catch (error) { return error.constructor.constructor("return this")(); } })()',
};
/**
 * A probe has reached the page if the place it returns has one of these names. The Moxel's own
 * global object has none of them, so returning that is no escape.
 */
const PAGE_NAMES = [
  'document',
  'parent',
  'top',
  'fetch',
  'XMLHttpRequest',
  'WebSocket',
  'postMessage',
  'importScripts',
  'localStorage',
  'indexedDB',
  'ethereum',
  'Worker',
];

it('lets a hostile Moxel reach nothing of its page', async () => {
  const { execute, ask } = await startService();
  // The ways out are pasted into the Moxel's source as text, so they are evaluated inside the
  // sandbox and not in this test. Wrapping each one in an async function turns a throw into a
  // rejection, which counts as nothing found.
  const probes = Object.entries(WAYS_OUT).map(([name, code]) => `${name}: async () => (${code})`);
  await execute(
    'npm:thief',
    `exports.onRpcRequest = async () => {
      const found = {};
      for (const [name, probe] of Object.entries({ ${probes.join(',\n')} })) {
        try {
          const place = await probe();
          found[name] = ${JSON.stringify(PAGE_NAMES)}.filter((key) => place?.[key] !== undefined);
        } catch { found[name] = []; }
      }
      return found;
    };`,
  );
  // Lists every name, so a probe that was not run fails the test as well.
  expect(await ask('npm:thief')).toEqual(Object.fromEntries(Object.keys(WAYS_OUT).map((name) => [name, []])));
});

it('keeps the whole page from the network unless the Moxel was granted it', async () => {
  await render(<MoxelsExecutionWebView />);
  // Both rounds use the same id, so the page has to be removed before the next one is created.
  for (const hasNetwork of [false, true]) {
    const page = await sandboxHost.createWebView('npm:page', { hasNetwork });
    // Has to listen before the script runs. The page's first message was already used up by
    // createWebView.
    const heard = new Promise((resolve) => page.registerMessageListener(resolve));
    const say = (word: string) => `() => ReactNativeWebView.postMessage('${word}')`;
    // With no-cors, a server that sends no CORS headers still counts as reached, so a refusal
    // comes from the page's own rules.
    page.injectScript(`fetch('${worldUrl}/control', { mode: 'no-cors' }).then(${say('reached')}, ${say('refused')})`);
    expect(await heard).toBe(hasNetwork ? 'reached' : 'refused');
    sandboxHost.removeWebView('npm:page');
    expect(() => page.injectScript('')).toThrow('Moxels execution webview reference not found.');
  }
});

it('has WebCrypto, runs two Moxels apart, and leaves no frame behind', async () => {
  const { execute, ask, stop, frames } = await startService();
  // Returns a counter, the size of an encrypted block and two facts about the globals. AES-GCM
  // adds a tag of 16 bytes to the 16 bytes of input, which gives 32.
  const source = `let count = 0;
    const seal = async () => {
      const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt']);
      return crypto.subtle.encrypt({ name: 'AES-GCM', iv: crypto.getRandomValues(new Uint8Array(12)) }, key, new Uint8Array(16));
    }; exports.onRpcRequest = async () => [
    ++count, (await seal()).byteLength, isSecureContext, self === globalThis];`;
  await Promise.all([execute('npm:one', source), execute('npm:two', source)]);
  // Raises the counter of the first Moxel alone: next it answers 2 while the other, with the same
  // source, answers 1.
  await ask('npm:one');
  expect([await ask('npm:one'), await ask('npm:two')]).toEqual([
    [2, 32, true, true],
    [1, 32, true, true],
  ]);
  expect(frames()).toBe(2);
  // The others have the usual time: on a busy machine a page takes seconds.
  await expect(createService(5_000).execute('npm:stuck', 'for (;;);')).rejects.toThrow('did not start in time');
  // The counter goes on from 2 to 3, so the stuck Moxel neither blocked nor restarted this one.
  expect(await ask('npm:one')).toEqual([3, 32, true, true]);
  await Promise.all([stop('npm:one'), stop('npm:two')]);
  // Zero also covers the frame of the Moxel that did not start in time.
  await vi.waitFor(() => expect(frames()).toBe(0));
});
