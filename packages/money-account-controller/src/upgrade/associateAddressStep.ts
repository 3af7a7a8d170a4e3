/*
 * Links the account to the user's profile by a signed message, unless the service already lists
 * it. A conflict in the answer leads to a second look, which tells the user's own link from that
 * of another profile.
 */
import { correctedNow, HttpError } from '@nembra/controller-host';
import { TerminalUpgradeError } from './errors';
import { equalsIgnoreCase, type UpgradeStep, type UpgradeStepContext } from './steps';

/** Registers the account as the user's at the service, with a signature of the account. */
export const associateAddressStep: UpgradeStep = {
  name: 'associate-address',

  async run(context) {
    const { address, messenger } = context;
    // A failed look counts as not associated, since the request below settles the matter anyway.
    if (await isAssociated(context).catch(() => false)) return 'already-done';
    const timestamp = correctedNow();
    const signature = await messenger.call('KeyringController:signPersonalMessage', {
      data: `KRAVO Authentication ${timestamp}`,
      from: address,
    });
    try {
      const { status } = await messenger.call('KravoApiService:associateAddress', { signature, timestamp, address });
      return status === 'active' ? 'already-done' : 'completed';
    } catch (error) {
      if (!(error instanceof HttpError) || error.httpStatus !== 409) throw error;
      // If this look fails, ownership stays unknown, so the 409 itself is thrown instead of the
      // terminal error below.
      const isOwn = await isAssociated(context).catch(() => {
        throw error;
      });
      if (isOwn) return 'already-done';
      throw new TerminalUpgradeError(`Address ${address} is associated with a different KRAVO profile.`);
    }
  },
};

async function isAssociated({ address, messenger }: Pick<UpgradeStepContext, 'address' | 'messenger'>) {
  const known = await messenger.call('KravoApiService:getAssociatedAddresses');
  return known.some((entry) => equalsIgnoreCase(entry.address, address));
}
