/*
 * Times 1,000 `eth_call` requests from a dapp's page against the same number sent straight to the
 * network client's provider. The page posts its messages to the bridge, and the bridge answers by
 * injecting scripts into the page. The wallet has to be started first, because the provider comes
 * from the running Engine.
 */
import '../test/node-setup';
import { toHex } from '@nembra/primitives';
import { tokens } from 'local-world/addresses';
import { BackgroundBridge } from '~/core/BackgroundBridge';
import { Engine } from '~/core/Engine';
import { getRpcMethodMiddleware } from '~/core/RPCMethods';
import { openPage } from '~/test/openPage';
import { startSignedInWallet } from '~/test/startWallet';
import { type Measure, median } from './measure';

const CALLS = 1000;
const ROUNDS = 5;
const SITE = 'https://harbor.example';

type Ask = (request: { method: string; params: unknown[] }) => Promise<unknown>;

/** Loaded by `importFromApp`, which finds the app's modules. */
export async function measure(): Promise<Measure[]> {
  const wallet = await startSignedInWallet();
  const text = (current: string) => ({ current });
  // A phone's web view compiles and runs scripts in a process of its own, so that time is not the wallet's.
  let webViewMs = 0;
  // Uses `page`, which is assigned only after the bridge exists. An injection before that would
  // throw.
  const injectScript = (script: string) => {
    const start = performance.now();
    page.run(script);
    webViewMs += performance.now() - start;
  };
  const bridge = new BackgroundBridge({
    url: SITE,
    webview: { injectScript },
    getRpcMethodMiddleware: ({ getProviderState }) =>
      getRpcMethodMiddleware({
        hostname: SITE,
        getProviderState,
        url: text(SITE),
        title: text('Harbor'),
        icon: text(''),
        analytics: {},
      }),
  });
  const page = openPage(SITE, (data) => bridge.onMessage(JSON.parse(data)));
  const { provider } = Engine.context.NetworkController.getNetworkClientById('mainnet');
  const [bare, whole]: [number[], number[]] = [[], []];
  // Direct calls take the even round numbers and the page's calls the odd ones, 0 to 9 in all, so
  // no call repeats across passes.
  for (let round = 0; round < ROUNDS; round += 1) {
    bare.push(await callAll((request) => provider.request(request), 2 * round));
    // Starts from zero for each pass, so that only script time of this pass is subtracted below.
    webViewMs = 0;
    const ms = await callAll((request) => page.window.ethereum.request(request), 2 * round + 1);
    whole.push(ms - webViewMs);
  }
  bridge.onDisconnect();
  await wallet.stop();
  return [{ name: `${CALLS} eth_call of a page`, unit: 'ms', value: median(whole), bare: median(bare), aim: 1.3 }];
}

/** Makes the calls one after the other. All differ, so that none is answered from a cache. */
async function callAll(ask: Ask, round: number): Promise<number> {
  const start = performance.now();
  for (let index = 0; index < CALLS; index += 1) {
    // Adding 2^160 fixes the length at 41 hex digits, and `slice(3)` drops `0x1`, which leaves a
    // 40-digit address. Round 1 with index 5 gives 1005, so the address ends in 3ed.
    const owner = toHex(2n ** 160n + BigInt(round * CALLS + index)).slice(3);
    const call = { to: tokens.dollar.address, data: `0x70a08231${owner.padStart(64, '0')}` };
    await ask({ method: 'eth_call', params: [call, 'latest'] });
  }
  return performance.now() - start;
}
