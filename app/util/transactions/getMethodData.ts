/*
 * Names the method that call data invokes, trying local knowledge before a lookup. Approvals are
 * recognised first, then known transfer selectors, then the start of contract creation code; if
 * none match, the selector goes to handleMethodData. Failures and unknown methods both end as an
 * empty object, so callers need no error handling.
 */
import { type ApproveMethod, findApprovalCall, type MethodData } from '@nembra/transaction-controller';
import { handleMethodData } from '~/util/transaction-controller';
import {
  getFourByteSignature,
  NFT_SAFE_TRANSFER_FROM_FUNCTION_SIGNATURE,
  TRANSFER_FROM_FUNCTION_SIGNATURE,
  TRANSFER_FUNCTION_SIGNATURE,
} from './tokenCalls';

/**
 * These strings are returned as they stand, and their letter case is not uniform, so comparisons
 * must use the exact spelling.
 */
const TOKEN_METHOD_TRANSFER = 'transfer';
const TOKEN_METHOD_TRANSFER_FROM = 'transferfrom';
const TOKEN_METHOD_APPROVE = 'approve';
const TOKEN_METHOD_INCREASE_ALLOWANCE = 'increaseAllowance';
const TOKEN_METHOD_SET_APPROVAL_FOR_ALL = 'setapprovalforall';
const TOKEN_METHOD_SAFE_TRANSFER_FROM = 'safetransferfrom';
const CONTRACT_METHOD_DEPLOY = 'deploy';

/**
 * Keys must be lower case, because getFourByteSignature lowers the selector before the lookup.
 */
const NAMES: Record<string, string> = {
  [TRANSFER_FUNCTION_SIGNATURE]: TOKEN_METHOD_TRANSFER,
  [TRANSFER_FROM_FUNCTION_SIGNATURE]: TOKEN_METHOD_TRANSFER_FROM,
  '0x42842e0e': TOKEN_METHOD_SAFE_TRANSFER_FROM,
  '0xb88d4fde': TOKEN_METHOD_SAFE_TRANSFER_FROM,
  [NFT_SAFE_TRANSFER_FROM_FUNCTION_SIGNATURE]: TOKEN_METHOD_SAFE_TRANSFER_FROM,
  '0x2eb2c2d6': TOKEN_METHOD_SAFE_TRANSFER_FROM,
};

const APPROVAL_NAMES: Partial<Record<ApproveMethod, string>> = {
  approve: TOKEN_METHOD_APPROVE,
  increaseAllowance: TOKEN_METHOD_INCREASE_ALLOWANCE,
  setApprovalForAll: TOKEN_METHOD_SET_APPROVAL_FOR_ALL,
};

// The first bytes of creation code from the Solidity compiler.
const CREATION_CODE_PREFIX = '0x608060405234801561001057600080fd'.slice(0, 32);

/** The method name of call data; an empty object if it is unknown. */
export async function getMethodData(
  data: string,
  networkClientId: string,
): Promise<{ name?: string } | MethodData['parsedRegistryMethod']> {
  // A selector takes ten characters: "0x" and eight digits. Plain transfers with "0x" stop here.
  if (data.length < 10) return {};
  const fourBytes = getFourByteSignature(data);
  const approval = findApprovalCall(data);
  // An approval method without an entry in APPROVAL_NAMES does not fall back to NAMES; it goes on
  // to the creation code check and then the lookup.
  const name =
    (approval ? APPROVAL_NAMES[approval.method] : NAMES[fourBytes]) ??
    (data.slice(0, 32).toLowerCase() === CREATION_CODE_PREFIX ? CONTRACT_METHOD_DEPLOY : undefined);
  if (name) return { name };
  try {
    // The await must stay inside the try, or a rejected lookup would reach the caller instead of
    // giving an empty object.
    return (await handleMethodData(fourBytes, networkClientId))?.parsedRegistryMethod ?? {};
  } catch {
    return {};
  }
}
