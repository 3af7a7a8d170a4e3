/*
 * Answers recipient questions of the send screen by asking Moxels. findMoxels picks those whose
 * permission fits the chain and the name, ask sends one of them a request and reduces its reply to
 * an address, and resolve returns the first address found. The candidates are read from the Redux
 * store on each call, so takes and resolve can see different sets if the state changes in between.
 */
import { withTimeLimit } from '@nembra/controller-host';
import { getLookupMatchersCaveat } from '@nembra/moxel-rpc-methods';
import { getChainIdsCaveat, HandlerType } from '@nembra/moxel-utils';
import type { Hex } from '@nembra/primitives';
import { isEthAddress, isObject, ORIGIN_NEMBRA, toEvmCaipChainId } from '@nembra/primitives';
import { Engine } from '~/core/Engine';
import { getMoxelName } from '~/core/Moxels';
import { ReduxService } from '~/core/redux/ReduxService';
import type { RecipientAnswer, RecipientLookUp, RecipientQuestion } from '~/screens/Send';
import { getNameLookupMoxels, selectMoxel } from '~/selectors/moxels';
import { isEnsName } from '~/util/ens';

const ANSWER_MS = 10_000;
const LONGEST_NAME = 255;

/** Resolves recipient names through Moxels. Each answer carries the name of the Moxel that gave it. */
export const moxelNameLookUp: RecipientLookUp = {
  takes: (question) => findMoxels(question).length > 0,

  async resolve(question) {
    // The Moxels are asked at the same time, and the slowest one sets the wait. Answers keep the
    // order of findMoxels, so with two addresses the earlier Moxel wins, not the faster one.
    const answers = await Promise.allSettled(findMoxels(question).map((moxelId) => ask(moxelId, question)));
    // A failing Moxel must not hide another one's answer.
    const found = answers.flatMap((answer) => (answer.status === 'fulfilled' && answer.value ? [answer.value] : []));
    const failure = answers.find((answer) => answer.status === 'rejected');
    // A failure surfaces only if no Moxel gave an address. With neither, the result is undefined.
    if (!found[0] && failure) throw failure.reason;
    return found[0];
  },
};

function findMoxels({ name, chainId }: RecipientQuestion): string[] {
  // ENS names have their own registry, which no Moxel may override.
  if (!chainId || name.length > LONGEST_NAME || isEnsName(name)) return [];
  const caipChainId = toEvmCaipChainId(chainId as Hex);
  // A permission without a chain caveat passes for every chain.
  return getNameLookupMoxels(ReduxService.store.getState())
    .filter(({ permission }) => getChainIdsCaveat(permission)?.includes(caipChainId) ?? true)
    .filter(({ permission }) => {
      const { tlds, schemes } = getLookupMatchersCaveat(permission) ?? {};
      // Plain words are contact searches: do not send them to a Moxel.
      if (!tlds && !schemes) return /\w[.:@]\w/.test(name);
      // With the tld "moxel", harbor.moxel matches but harbor.moxel.example does not.
      return tlds?.some((tld) => name.endsWith(`.${tld}`)) || schemes?.some((scheme) => name.startsWith(`${scheme}:`));
    })
    .map(({ id }) => id);
}

async function ask(moxelId: string, { name, chainId }: RecipientQuestion): Promise<RecipientAnswer | undefined> {
  const request = Engine.context.MoxelController.handleRequest({
    moxelId,
    origin: ORIGIN_NEMBRA,
    handler: HandlerType.OnNameLookup,
    request: { method: 'onNameLookup', params: { chainId: toEvmCaipChainId(chainId as Hex), domain: name } },
  });
  // Throwing turns a late reply into a failure of this Moxel alone.
  const response = await withTimeLimit(request, ANSWER_MS, () => {
    throw new Error('A Moxel did not look up a name in time');
  });
  const resolved = isObject(response) && Array.isArray(response.resolvedAddresses) ? response.resolvedAddresses : [];
  // The reply's entries are unchecked, so malformed ones are passed over.
  const address = resolved.map((entry) => entry?.resolvedAddress).find((given) => isEthAddress(given));
  if (!address) return undefined;
  return { address, foundBy: getMoxelName(moxelId, selectMoxel(ReduxService.store.getState(), moxelId)) };
}
