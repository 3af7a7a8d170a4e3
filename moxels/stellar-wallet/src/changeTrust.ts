/*
 * Handles a request to add or delete a trustline and returns each outcome as a status object. The
 * request becomes a plan, which core gets for confirmation and sending. The plan starts from the
 * same account reading as a payment, so pending transactions already count towards its sequence
 * number and its free coins.
 */
import { type CoreTools, say as coreSay, describe, type Plan, Refusal } from '@nembra/chain-moxel';
import type { CaipAssetType, Json } from '@nembra/primitives';
import { coin, readTokenId, toAsset } from './assets';
import type { Horizon } from './horizon';
import { readMeans, shortForFee, write } from './planPayment';
import { say } from './texts';

/**
 * The largest signed 64-bit number, and so the highest limit that fits the transaction format.
 */
const NO_LIMIT = 2n ** 63n - 1n;

type Params = { action: 'add' | 'delete'; accountId: string; assetId: CaipAssetType };

/** Adds or removes a trustline, which an account needs to hold a token. Returns the same result as a payment. */
export async function changeTrust(horizon: Horizon, params: Json, core: CoreTools): Promise<Json> {
  try {
    // The await keeps a rejection inside this try; without it the error would pass the catch
    // below.
    return await confirmChange(horizon, params as Params, core);
  } catch (error) {
    // Only a Refusal brings its own code and text. Everything else, such as a failed request or an
    // id that is no asset, becomes "unavailable".
    const isRefused = error instanceof Refusal;
    const code = isRefused ? error.code : 'unavailable';
    const message = isRefused ? error.message : coreSay('unavailable', { chain: 'Stellar' });
    return { status: 'refused', errors: [{ code, message }] };
  }
}

async function confirmChange(horizon: Horizon, { action, accountId, assetId }: Params, core: CoreTools): Promise<Json> {
  const account = await core.getAccount(accountId);
  const isAdded = action === 'add';
  const title = say(isAdded ? 'activate' : 'deactivate', { symbol: toAsset(readTokenId(assetId)).symbol });
  const plan = await planTrust(horizon, { account, assetId, isAdded, pending: await core.getPending(accountId) });
  const sent = await core.confirmAndSend(account, plan, title);
  return sent ? { status: 'submitted', transactionId: sent.id } : { status: 'declined' };
}

type Wish = Pick<Parameters<typeof readMeans>[1], 'account' | 'pending'> & { assetId: CaipAssetType; isAdded: boolean };

async function planTrust(horizon: Horizon, { account, pending, assetId, isAdded }: Wish): Promise<Plan> {
  const asset = toAsset(readTokenId(assetId));
  const { symbol } = asset;
  const means = await readMeans(horizon, { account, asset, pending });
  const { ledger, fee, sequence, token, line, free } = means;
  // The coin has no trustline, so it can be neither added nor deleted.
  if (!token) throw new Refusal('invalid', say('isActive', { symbol }));
  // Refuses a change that is already in place: adding with a line, or deleting without one.
  if (isAdded === Boolean(line)) throw new Refusal('invalid', say(isAdded ? 'isActive' : 'isInactive', { symbol }));
  if (line && line.balance > 0n)
    throw new Refusal('invalid', say('stillHas', { balance: describe(asset, line.balance), symbol }));
  // A new trustline raises the account's minimum balance by one base reserve. Deleting needs only
  // the fee.
  const reserve = isAdded ? ledger.baseReserve : 0n;
  if (free < 0n) throw shortForFee(fee);
  // The fee is already subtracted from the free coins. With 2,000,000 units free and a reserve of
  // 5,000,000, the message names the missing 3,000,000.
  if (free < reserve)
    throw new Refusal('below-reserve', say('needReserve', { needed: describe(coin, reserve - free) }));
  // On Stellar, a limit of zero is what deletes a trustline.
  const limit = isAdded ? NO_LIMIT : 0n;
  return {
    ...write({ account, ledger, fee, sequence, operation: { type: 'changeTrust', token, limit } }),
    sends: [],
    type: isAdded ? 'token:approve' : 'token:disapprove',
    ...(isAdded && { costs: [{ label: say('reserve'), amount: reserve }] }),
    details: [{ label: say('issuer'), value: token.issuer }],
  };
}
