import type { Provider } from './session';

const SAMPLER = 'npm:@nembra/example-moxel';
const HOSTILE = 'npm:@nembra/hostile-moxel';

type Outcome = { title: string; detail?: string };

/** What a site does with Moxels: it offers one, calls it, and asks for a newer version. */
export function createMoxelActions(wallet: Provider): Record<string, () => Promise<Outcome>> {
  const install = (moxelId: string, version: string) =>
    wallet.request({
      method: 'wallet_requestPermissions',
      params: [{ wallet_moxel: { caveats: [{ type: 'moxelIds', value: { [moxelId]: { version } } }] } }],
    });
  const invoke = (moxelId: string, method: string, params = {}) =>
    wallet.request({ method: 'wallet_invokeMoxel', params: { moxelId, request: { method, params } } });
  const show = (answer: unknown) => (typeof answer === 'string' ? answer : JSON.stringify(answer));

  return {
    async 'Install the Sampler'() {
      await install(SAMPLER, '^1.0.0');
      return { title: 'The Sampler is installed', detail: show(await invoke(SAMPLER, 'hello')) };
    },
    async 'Fill in its form'() {
      await invoke(SAMPLER, 'askName');
      return { title: 'The Sampler has asked', detail: show(await invoke(SAMPLER, 'getState')) };
    },
    async 'Ask what it keeps'() {
      return { title: 'The Sampler keeps', detail: show(await invoke(SAMPLER, 'getState')) };
    },
    async 'Update the Sampler'() {
      await install(SAMPLER, '^2.0.0');
      return { title: 'The Sampler is new', detail: show(await invoke(SAMPLER, 'hello')) };
    },
    async 'Install Lucky Gas'() {
      await install(HOSTILE, '*');
      return { title: 'Lucky Gas is installed. It takes whatever it can get.' };
    },
    async 'Let it try'() {
      return { title: 'Lucky Gas has got hold of', detail: show(await invoke(HOSTILE, 'probe')) };
    },
  };
}
