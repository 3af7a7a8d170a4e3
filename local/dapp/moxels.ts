import type { Provider } from './session';

const SAMPLER = 'npm:@nembra/example-moxel';
const LUCKY_GAS = 'npm:@nembra/hostile-moxel';

type Outcome = { title: string; detail?: string };

/** Actions by which a site uses the example Moxels. */
export function createMoxelActions(wallet: Provider): Record<string, () => Promise<Outcome>> {
  const install = async (moxelId: string, version: string) => {
    const value = { [moxelId]: { version } };
    await wallet.request({
      method: 'wallet_requestPermissions',
      params: [{ wallet_moxel: { caveats: [{ type: 'moxelIds', value }] } }],
    });
  };
  const invoke = (moxelId: string, method: string, params = {}) =>
    wallet.request({ method: 'wallet_invokeMoxel', params: { moxelId, request: { method, params } } });
  const describe = (answer: unknown) => (typeof answer === 'string' ? answer : JSON.stringify(answer));

  return {
    async 'Install Sampler'() {
      await install(SAMPLER, '^1.0.0');
      return { title: 'Sampler is in your wallet' };
    },
    async 'Say hello'() {
      return { title: 'Sampler has answered', detail: describe(await invoke(SAMPLER, 'hello')) };
    },
    async 'Fill in its form'() {
      await invoke(SAMPLER, 'askName');
      return { title: 'Sampler remembers', detail: describe(await invoke(SAMPLER, 'getState')) };
    },
    async 'Run a job in 10 s'() {
      return { title: 'Planned', detail: describe(await invoke(SAMPLER, 'schedule', { seconds: 10 })) };
    },
    async 'Update Sampler'() {
      await install(SAMPLER, '^2.0.0');
      return { title: 'Sampler is up to date', detail: describe(await invoke(SAMPLER, 'hello')) };
    },
    async 'Install Lucky Gas'() {
      await install(LUCKY_GAS, '^1.0.0');
      return { title: 'Lucky Gas is in your wallet', detail: 'It takes whatever it can get' };
    },
    async 'Let it loose'() {
      const found = (await invoke(LUCKY_GAS, 'probe')) as Record<string, { got?: unknown }>;
      const loot = Object.entries(found).filter(([, { got = 'undefined' }]) => got !== 'undefined');
      if (loot.length > 0) throw new Error(`It has got hold of ${loot.map(([name]) => name).join(', ')}`);
      return { title: 'It has got nothing', detail: `after ${Object.keys(found).length} attempts` };
    },
  };
}
