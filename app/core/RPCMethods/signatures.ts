import type { JsonRpcRequest } from '@nembra/json-rpc-engine';
import { isObject, type Json, resemblesAddress, rpcErrors, tryParseJson } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { startScreening } from '~/core/SecurityAlerts';
import { endTrace, TraceName, trace } from '~/util/trace';
import { MESSAGE_TYPE } from './messageTypes';
import type { ConnectionPageMeta } from './types';

export type SignatureContext = {
  /** The requester's name that the user sees. */
  origin: string;
  getPageMeta(): ConnectionPageMeta;
  check(request: { address: unknown; chainId?: unknown }): void;
};

export async function personalSign(request: JsonRpcRequest, context: SignatureContext): Promise<string> {
  const [first, second] = readParams(request);
  // Some pages pass the account first.
  const isSwapped = isAddress(first) && !isAddress(second);
  const [data, from] = isSwapped ? [second, first] : [first, second];
  context.check({ address: requireAccount(from) });
  // The screening gets the parameters in the order in which they are signed, or it would take the account for the
  // message.
  return sign({ ...request, params: [data, from] as Json[] }, context, (screened, meta) =>
    EngineHolder.context.SignatureController.newUnsignedPersonalMessage(
      { data, from: String(from), requestId: request.key, meta, origin: context.origin },
      screened,
      { traceContext: request.traceContext },
    ),
  );
}

/** Pages mean version 1 by this name. Remote apps mean version 4, and pass the account first as in that version. */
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

/** Signs typed data of version 3 or 4, which has the account as its first parameter and is bound to a chain. */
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
  // A JSON text may contain a field twice. The parsed data is passed on, so that what was checked is what is signed.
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

/** An undefined address would skip the check of the account. */
function requireAccount(account: unknown): unknown {
  return account ?? '';
}
