/*
 * Adapts what goes into a Moxel's handler and what comes back from it. A user-input request gains
 * the context of its interface before the call. An answer is first asserted against its handler;
 * then content to show is exchanged for an interface id, and asset answers are cut down to what
 * the request asked for. The messenger supplies the interfaces and the permissions, so nothing is
 * kept here between calls.
 */
import { assertHandlerResponse } from '@nembra/moxel-rpc-methods';
import { assert, getChainIdsCaveat, HandlerType, INTERFACE_HANDLERS, MoxelEndowments } from '@nembra/moxel-utils';
import { isObject } from '@nembra/primitives';
import type { MoxelControllerMessenger } from './types';

type Call = { messenger: MoxelControllerMessenger; moxelId: string; handler: HandlerType };
type Request = { params?: unknown };

/** Adds the interface's context to a request for user input. */
export function transformMoxelRpcRequest<Given extends Request>(
  { messenger, moxelId, handler }: Call,
  request: Given,
): Given {
  if (handler !== HandlerType.OnUserInput) return request;
  const { params } = request;
  assert(isObject(params) && typeof params.id === 'string');
  // An interface without a context gives null, so the handler finds the key in its params either
  // way.
  const { context = null } = messenger.call('MoxelInterfaceController:getInterface', moxelId, params.id);
  // The looked-up context is spread last and so replaces one that the request already carried.
  return { ...request, params: { ...params, context } };
}

/**
 * Checks a Moxel's answer, and keeps only the requested and allowed parts of it. Content to show becomes an
 * interface.
 */
export async function readMoxelRpcResponse(call: Call, request: Request, response: unknown): Promise<unknown> {
  const { messenger, moxelId, handler } = call;
  // Must come first: the casts below rely on the shape that this asserts.
  assertHandlerResponse(handler, response);
  if (INTERFACE_HANDLERS.includes(handler) && isObject(response)) {
    if (typeof response.id === 'string') {
      // Throws when the interface belongs to another Moxel.
      messenger.call('MoxelInterfaceController:getInterface', moxelId, response.id);
      return response;
    }
    // The content leaves the answer and the other fields stay: { content, note } becomes { note,
    // id }.
    const { content, ...rest } = response;
    const kind = [HandlerType.OnHomePage, HandlerType.OnSettingsPage].includes(handler as never)
      ? 'HomePage'
      : 'Insight';
    const id = await messenger.call('MoxelInterfaceController:createInterface', moxelId, content, undefined, kind);
    return { ...rest, id };
  }
  switch (handler) {
    case HandlerType.OnAssetsLookup:
      return transformOnAssetsLookupResult(call, request, response as never);
    case HandlerType.OnAssetsConversion:
      return transformOnAssetsConversionResult(request as never, response as never);
    case HandlerType.OnAssetsMarketData:
      return transformOnAssetsMarketDataResult(request as never, response as never);
    default:
      return response;
  }
}

type ByAsset<Value> = Record<string, Value>;

/**
 * An asset must pass two tests: the request named it, and its chain is in the Moxel's own
 * permission. Without chain ids in that permission the whole answer is refused, not emptied.
 */
function transformOnAssetsLookupResult(
  { messenger, moxelId }: Call,
  { params }: Request,
  { assets }: { assets: ByAsset<unknown> },
) {
  const permissions = messenger.call('PermissionController:getPermissions', moxelId);
  const chainIds = getChainIdsCaveat(permissions?.[MoxelEndowments.Assets]);
  assert(chainIds);
  const { assets: asked } = params as { assets: string[] };
  // The chain is the part before the first slash: "a:1/b:2" needs "a:1" among the chain ids. An id
  // without a slash is compared whole.
  const isAllowed = (id: string) => asked.includes(id) && chainIds.includes(id.split('/')[0]!);
  return { assets: Object.fromEntries(Object.entries(assets).filter(([id]) => isAllowed(id))) };
}

function transformOnAssetsConversionResult(
  { params }: { params: { conversions: { from: string; to: string }[] } },
  { conversionRates }: { conversionRates: ByAsset<ByAsset<unknown>> },
) {
  // The direction counts: a rate from A to B does not answer a request for B to A.
  const asked = params.conversions.map(({ from, to }) => [from, to] as const);
  return { conversionRates: pickPairs(asked, conversionRates) };
}

function transformOnAssetsMarketDataResult(
  { params }: { params: { assets: { asset: string; unit: string }[] } },
  { marketData }: { marketData: ByAsset<ByAsset<unknown>> },
) {
  const asked = params.assets.map(({ asset, unit }) => [asset, unit] as const);
  return { marketData: pickPairs(asked, marketData) };
}

/**
 * Walks the asked pairs, not the answer, so extra entries never get through. Asked for A-X and
 * A-Y, with values { A: { X: 5 }, B: { X: 7 } }, it returns { A: { X: 5 } }.
 */
function pickPairs(asked: (readonly [string, string])[], values: ByAsset<ByAsset<unknown>>): ByAsset<ByAsset<unknown>> {
  const picked: ByAsset<ByAsset<unknown>> = {};
  for (const [first, second] of asked) {
    // Looks at own keys only, so that a name such as "constructor" does not find an inherited
    // member.
    const value = Object.hasOwn(values, first) && Object.hasOwn(values[first]!, second) && values[first]![second];
    // A missing or null value leaves no key behind. The spread keeps the pairs already picked for
    // the same first asset.
    if (value) picked[first] = { ...picked[first], [second]: value };
  }
  return picked;
}
