import type { JsonRpcRequest } from '@nembra/json-rpc-engine';
import { isObject, type Json, resemblesAddress, rpcErrors, tryParseJson } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { startScreening } from '~/core/SecurityAlerts';
import { endTrace, TraceName, trace } from '~/util/trace';
import { MESSAGE_TYPE } from './messageTypes';
import type { ConnectionPageMeta } from './types';

export type SignatureContext = {
  /** Under which the user knows who asks. */
  origin: string;
  getPageMeta(): ConnectionPageMeta;
  check(request: { address: unknown; chainId?: unknown }): void;
};

export async function personalSign(request: JsonRpcRequest, context: SignatureContext): Promise<string> {
  const [first, second] = readParams(request);
  // Some pages name the account first.
  const isSwapped = isAddress(first) && !isAddress(second);
  const [data, from] = isSwapped ? [second, first] : [first, second];
  context.check({ address: requireAccount(from) });
  // Screened in the order in which it is signed: the other way round the account would pass for the message.
  return sign({ ...request, params: [data, from] as Json[] }, context, (screened, meta) =>
    EngineHolder.context.SignatureController.newUnsignedPersonalMessage(
      { data, from: String(from), requestId: request.key, meta, origin: context.origin },
      screened,
      { traceContext: request.traceContext },
    ),
  );
}

/** Pages mean the first version by this name. Remote apps mean the last one, and name the account first as it does. */
export function signTypedDataOfAnyVersion(request: JsonRpcRequest, context: SignatureContext): Promise<string> {
  const [first, second] = readParams(request);
  if (!isAddress(first) || isAddress(second)) return signTypedDataV1(request, context);
  return generateRawSignature({ ...request, method: MESSAGE_TYPE.ETH_SIGN_TYPED_DATA_V4 }, context, 'V4');
}

export async function signTypedDataV1(request: JsonRpcRequest, context: SignatureContext): Promise<string> {
  endTrace({ name: TraceName.Middleware, id: request.key });
  const [data, from] = readParams(request);
  context.check({ address: requireAccount(from) });
  return signTypedData({ ...request, params: [data, from] as Json[] }, context, { data, from, version: 'V1' });
}

/** Versions 3 and 4 name the account first, and bind what is signed to a chain. */
export async function generateRawSignature(
  request: JsonRpcRequest,
  context: SignatureContext,
  version: 'V3' | 'V4',
): Promise<string> {
  endTrace({ name: TraceName.Middleware, id: request.key });
  const [from, data] = readParams(request);
  const typedData = typeof data === 'string' ? tryParseJson(data) : data;
  if (!isObject(typedData)) throw rpcErrors.invalidParams('The typed data are not well formed.');
  const { domain } = typedData;
  context.check({ address: requireAccount(from), chainId: isObject(domain) ? domain.chainId : undefined });
  // A text may name a field twice. The check must not read the one while the other is signed.
  const params = [from, typeof data === 'string' ? JSON.stringify(typedData) : data] as Json[];
  return signTypedData({ ...request, params }, context, { data: typedData, from, version });
}

export const TYPED_DATA_METHODS: readonly string[] = [
  MESSAGE_TYPE.ETH_SIGN_TYPED_DATA,
  MESSAGE_TYPE.ETH_SIGN_TYPED_DATA_V1,
  MESSAGE_TYPE.ETH_SIGN_TYPED_DATA_V3,
  MESSAGE_TYPE.ETH_SIGN_TYPED_DATA_V4,
];

function signTypedData(
  request: JsonRpcRequest,
  context: SignatureContext,
  { data, from, version }: { data: unknown; from: unknown; version: 'V1' | 'V3' | 'V4' },
): Promise<string> {
  return sign(request, context, (screened, meta) =>
    EngineHolder.context.SignatureController.newUnsignedTypedMessage(
      { data, from: String(from), requestId: request.key, meta, origin: context.origin },
      screened,
      version,
      { traceContext: request.traceContext },
    ),
  );
}

type Screened = ReturnType<typeof startScreening<JsonRpcRequest>>;

async function sign(
  { method, params, networkClientId, key, traceContext }: JsonRpcRequest,
  { origin, getPageMeta }: SignatureContext,
  ask: (screened: Screened, meta: ConnectionPageMeta) => Promise<string>,
): Promise<string> {
  const request = { id: key, jsonrpc: '2.0', method, params: params as Json, networkClientId, origin } as const;
  const screened = trace({ name: TraceName.PPOMValidation, parentContext: traceContext }, () =>
    startScreening(request),
  );
  try {
    return await ask(screened, getPageMeta());
  } finally {
    endTrace({ name: TraceName.Signature, id: key });
  }
}

function readParams({ params }: JsonRpcRequest): unknown[] {
  return Array.isArray(params) ? params : [];
}

function isAddress(value: unknown): boolean {
  return typeof value === 'string' && resemblesAddress(value);
}

/** Without one, nothing would be checked. */
function requireAccount(account: unknown): unknown {
  return account ?? '';
}
