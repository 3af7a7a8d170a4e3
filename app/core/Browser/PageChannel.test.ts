/*
 * Drives a `PageChannel` with a fake web view that records each injected script and its origin,
 * while the wallet behind it is started once for all. Answers are seen in `injected`, and open
 * permission requests through the approval controller.
 */
import { EIP1193_CHANNEL } from '@nembra/page-provider';
import { ApprovalType } from '@nembra/primitives';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startDapps } from '~/test/startDapps';
import { PageChannel } from './PageChannel';

const HARBOR = 'https://harbor.example';
const LANTERN = 'https://lantern.example';

let dapps: Awaited<ReturnType<typeof startDapps>>;
beforeAll(async () => {
  dapps = await startDapps();
});
// `dapps` is still undefined if the start failed.
afterAll(() => dapps?.stop());

function createTab() {
  const injected: [script: string, origin: string][] = [];
  const text = (current: string) => ({ current });
  const channel = new PageChannel({
    webview: { injectScript: (script, origin) => injected.push([script, origin]) },
    page: { url: text(HARBOR), title: text('Harbor'), icon: text('') },
    isTabActive: () => true,
  });
  let id = 0;
  const ask = (method: string, origin: string) => {
    id += 1;
    channel.hear({ name: EIP1193_CHANNEL, data: { id, jsonrpc: '2.0', method } }, origin);
  };
  const isWaiting = () => dapps.Engine.context.ApprovalController.hasRequest({ type: ApprovalType.RequestPermissions });
  return { channel, injected, ask, isWaiting };
}

it('accepts messages of the current page only, and withdraws its requests when it goes', async () => {
  const { channel, injected, ask, isWaiting } = createTab();
  // The request has to stay open, so that its withdrawal can be seen.
  dapps.user.answer = 'leave';
  channel.open(HARBOR);
  ask('eth_requestAccounts', LANTERN);
  ask('eth_chainId', HARBOR);
  // LANTERN asked first, so a single answer to HARBOR shows that its message was dropped.
  await vi.waitFor(() => expect(injected.map(([, origin]) => origin)).toEqual([HARBOR]));
  expect(isWaiting()).toBe(false);
  ask('eth_requestAccounts', HARBOR);
  await vi.waitFor(() => expect(isWaiting()).toBe(true));

  channel.open(LANTERN);
  // Checked without waiting: the withdrawal must be done when `open` returns.
  expect(isWaiting()).toBe(false);
  injected.length = 0;
  ask('eth_chainId', HARBOR);
  ask('eth_chainId', LANTERN);
  await vi.waitFor(() => expect(injected.map(([, origin]) => origin)).toEqual([LANTERN]));
  ask('eth_requestAccounts', LANTERN);
  await vi.waitFor(() => expect(isWaiting()).toBe(true));

  // The page is loaded again, at the same origin.
  ask('nembra_getProviderState', LANTERN);
  // The first state question only marks the page as begun; the second means a reload.
  expect(isWaiting()).toBe(true);
  ask('nembra_getProviderState', LANTERN);
  expect(isWaiting()).toBe(false);
  ask('eth_requestAccounts', LANTERN);
  await vi.waitFor(() => expect(isWaiting()).toBe(true));
  injected.length = 1;
  channel.close();
  expect(isWaiting()).toBe(false);
  ask('eth_chainId', LANTERN);
  // Silence gives nothing to wait for, so a late answer gets 50 ms to appear.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(injected).toHaveLength(1);
});
