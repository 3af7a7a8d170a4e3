import type { Hex } from '@nembra/primitives';
import type { VornPublicConfig } from '@nembra/vorn-protocol';
import type { TestWallet } from 'local-world';
import { vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';

/** The answers to the confirmations, in order. "later" leaves one open. Further confirmations are rejected. */
export type Answers = ('yes' | 'no' | 'later')[];

let stopAnswering: () => void = () => undefined;

/** Starts a wallet that is registered with the programme and has its chain. */
export async function startVornPhone(testWallet: TestWallet, inviter?: Hex): Promise<VornPublicConfig> {
  const { startSignedInWallet } = await import('./startWallet');
  await startSignedInWallet(testWallet);
  const { getVornInviterPolicy, registerVornWallet, signVornMessage } = await import('~/util/vorn');
  const policy = await getVornInviterPolicy();
  const [wallet] = testWallet.addresses as [Hex];
  await registerVornWallet({ wallet, policy, signMessage: signVornMessage, inviter });
  return openProgramme();
}

export async function openProgramme(): Promise<VornPublicConfig> {
  const [{ EngineService }, { getVornPublicConfig }, { connectVornNetwork }] = await Promise.all([
    import('~/core/EngineService'),
    import('~/util/vorn'),
    import('~/core/VornNetwork'),
  ]);
  const config = await getVornPublicConfig();
  await connectVornNetwork(config, { assertCurrent: () => undefined, readConfig: () => config });
  EngineService.flushState();
  return config;
}

/** Returns a function that ends it. */
export function answerInTurn(answers: Answers): () => void {
  stopAnswering();
  const answered = new Set<string>();
  const timer = setInterval(() => {
    if (!EngineHolder.isRunning) return;
    const { ApprovalController } = EngineHolder.context;
    for (const id of Object.keys(ApprovalController.state.pendingApprovals)) {
      if (answered.has(id) || answers[0] === 'later') continue;
      answered.add(id);
      if (answers.shift() === 'yes') ApprovalController.acceptRequest(id, undefined, {}).catch(() => undefined);
      else ApprovalController.rejectRequest(id, Object.assign(new Error('no'), { code: 4001 }));
    }
  }, 20);
  stopAnswering = () => clearInterval(timer);
  return stopAnswering;
}

/** Runs the work once, right before the next signed payment is sent. */
export function doBeforeSending(work: () => Promise<unknown>): void {
  const send = globalThis.fetch;
  const sending = vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
    if (/eth_sendRawTransaction/.test(String(init?.body))) {
      sending.mockRestore();
      await work();
    }
    return send(url, init);
  });
}

export async function stopVornPhone(): Promise<void> {
  stopAnswering();
  await (await import('~/core/Engine')).Engine.destroyEngine();
  await (await import('./clearPhone')).clearPhone();
}

/** Kills the app, and starts it again with the data that it has left. */
export async function restartVornPhone({ password }: TestWallet): Promise<VornPublicConfig> {
  const { takeSnapshot, restoreSnapshot } = await import('./phoneSnapshot');
  const left = await takeSnapshot();
  stopAnswering();
  await (await import('~/core/Engine')).Engine.destroyEngine();
  await restoreSnapshot(left);
  await (await import('./startWallet')).startWallet();
  await (await import('~/core/Authentication')).Authentication.unlockWallet({ password });
  return openProgramme();
}
