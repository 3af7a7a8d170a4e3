/*
 * Builds requests for Moxels and reads chain data through them: the rent-exempt minimum, fees and
 * token decimals. Each request names the Moxel, the handler and a JSON-RPC style payload, and the
 * messenger passes it on. Failures are treated differently: the rent lookup falls back to a
 * default, while the decimals lookup lets errors reach its caller.
 */
import type { MoxelRequest } from '@nembra/message-signer';
import type { MoxelControllerActions } from '@nembra/moxel-utils';
import {
  type CaipAssetType,
  type CaipChainId,
  getChainIdOfAsset,
  isBip44Account,
  type Json,
  ORIGIN_NEMBRA,
  SolScope,
} from '@nembra/primitives';
import * as v from 'valibot';
import type { BridgeControllerMessenger } from './types';

/** Used until the chain has answered, or if it does not. */
export const DEFAULT_RENT_EXEMPTION_IN_LAMPORTS = '0';

type MoxelMessenger = {
  call(
    action: 'MoxelController:handleRequest',
    request: MoxelRequest,
  ): ReturnType<Extract<MoxelControllerActions, { type: 'MoxelController:handleRequest' }>['handler']>;
};

export function getMinimumBalanceForRentExemptionRequest(moxelId: string): MoxelRequest {
  // The outer request addresses the Moxel's handler; the inner one is the Solana RPC call, made
  // for an account with 0 bytes of data.
  return {
    moxelId,
    origin: ORIGIN_NEMBRA,
    handler: 'onProtocolRequest',
    request: {
      method: ' ',
      jsonrpc: '2.0',
      params: {
        scope: SolScope.Mainnet,
        request: {
          id: crypto.randomUUID(),
          jsonrpc: '2.0',
          method: 'getMinimumBalanceForRentExemption',
          params: [0, { commitment: 'confirmed' }],
        },
      },
    },
  };
}

export async function getMinimumBalanceForRentExemptionInLamports(
  moxelId: string,
  messenger: MoxelMessenger,
): Promise<string> {
  try {
    const request = getMinimumBalanceForRentExemptionRequest(moxelId);
    // The number 890880 and the string '890880' both return '890880'. Any other shape throws here
    // and ends in the default, as does a failed call, so the promise does not reject.
    return String(v.parse(LamportsSchema, await messenger.call('MoxelController:handleRequest', request)));
  } catch {
    return DEFAULT_RENT_EXEMPTION_IN_LAMPORTS;
  }
}

export function computeFeeRequest(
  moxelId: string,
  transaction: string,
  accountId: string,
  scope: CaipChainId,
  options?: Record<string, Json>,
): MoxelRequest {
  // The options key is left out when there are none, rather than sent as undefined.
  return {
    moxelId,
    origin: ORIGIN_NEMBRA,
    handler: 'onClientRequest',
    request: {
      id: crypto.randomUUID(),
      jsonrpc: '2.0',
      method: 'computeFee',
      params: { transaction, accountId, scope, ...(options && { options }) },
    },
  };
}

/**
 * At least one unit is required, and only the first one's decimals are checked.
 */
const LookUpSchema = v.object({
  assets: v.record(v.string(), v.object({ units: v.tupleWithRest([v.object({ decimals: v.number() })], v.unknown()) })),
});

/** The decimals that the chain itself reports, through the Moxel of the user's accounts there. */
export async function fetchMoxelDecimals(
  assetId: CaipAssetType,
  messenger: BridgeControllerMessenger,
): Promise<bigint | undefined> {
  const accounts = messenger.call('AccountsController:listMultichainAccounts', getChainIdOfAsset(assetId));
  // Only the first BIP-44 account is considered; if it has no Moxel, the result is undefined.
  const moxelId = accounts.find(isBip44Account)?.metadata.moxel?.id;
  if (!moxelId) return undefined;
  const handler = 'onAssetsLookup';
  const request = { method: handler, params: { assets: [assetId] } };
  const answer = await messenger.call('MoxelController:handleRequest', {
    moxelId,
    origin: ORIGIN_NEMBRA,
    handler,
    request,
  });
  // An answer without this asset gives undefined, but a malformed one throws.
  const told = v.parse(LookUpSchema, answer).assets[assetId];
  return told && BigInt(told.units[0].decimals);
}

/**
 * Twenty digits are enough for the largest unsigned 64-bit amount, 18446744073709551615.
 */
const LamportsSchema = v.union([
  v.pipe(v.number(), v.integer(), v.minValue(0)),
  v.pipe(v.string(), v.regex(/^\d{1,20}$/)),
]);
