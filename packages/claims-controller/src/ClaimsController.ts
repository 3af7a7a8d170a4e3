import { BaseController, createProjectLogger } from '@nembra/controller-host';
import { type Hex, isSameHex } from '@nembra/primitives';
import { bytesToHex, stringToBytes } from 'viem/utils';
import type { Claim, ClaimsConfigurations } from './structs';
import type { ClaimDraft, ClaimsControllerMessenger, ClaimsControllerState, SubmitClaimConfig } from './types';

const controllerName = 'ClaimsController';
const log = createProjectLogger(controllerName);

// A claim contains its owner's email address and accounts.
const property = { persist: true, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true };
const metadata = { claims: { ...property, persist: false }, claimsConfigurations: property };

export const getDefaultClaimsControllerState = (): ClaimsControllerState => ({
  claims: [],
  claimsConfigurations: { validSubmissionWindowDays: 0, networks: [] },
});

/** Keeps the user's claims and the data for a new one. */
export class ClaimsController extends BaseController<
  typeof controllerName,
  ClaimsControllerState,
  ClaimsControllerMessenger
> {
  /** Counts the calls of `clearState`: answers to earlier requests belong to the former user. */
  #clearings = 0;

  constructor({ messenger, state }: { messenger: ClaimsControllerMessenger; state?: Partial<ClaimsControllerState> }) {
    super({ name: controllerName, metadata, messenger, state: { ...getDefaultClaimsControllerState(), ...state } });
    messenger.registerMethodActionHandlers(this, [
      'clearState',
      'fetchClaimsConfigurations',
      'generateClaimSignature',
      'getClaims',
      'getSubmitClaimConfig',
    ]);
  }

  async fetchClaimsConfigurations(): Promise<ClaimsConfigurations> {
    const claimsConfigurations = await this.messenger.call('ClaimsService:fetchClaimsConfigurations');
    this.update((state) => {
      state.claimsConfigurations = claimsConfigurations;
    });
    return claimsConfigurations;
  }

  async getClaims(): Promise<Claim[]> {
    const clearings = this.#clearings;
    const claims = await this.messenger.call('ClaimsService:getClaims');
    if (clearings === this.#clearings) {
      this.update((state) => {
        state.claims = claims;
      });
    }
    return claims;
  }

  async generateClaimSignature(chainId: number, walletAddress: Hex): Promise<string> {
    const { message } = await this.messenger.call(
      'ClaimsService:generateMessageForClaimSignature',
      chainId,
      walletAddress,
    );
    // The message is signed without being shown, so it must name the account and be about a claim. It must not be a
    // sign-in, neither of other sites nor of the wallet's own services.
    const isAbout = message.toLowerCase().includes(walletAddress.toLowerCase()) && /\bclaim/i.test(message);
    if (!isAbout || /wants you to sign in/i.test(message)) {
      throw new Error('The message is not about a claim of this account');
    }
    log('Signing a claim');
    const data = bytesToHex(stringToBytes(message));
    return this.messenger.call('KeyringController:signPersonalMessage', { from: walletAddress, data });
  }

  async getSubmitClaimConfig(claim: ClaimDraft): Promise<SubmitClaimConfig> {
    const isKnown = this.state.claims.some(({ impactedTxHash }) => isSameHex(impactedTxHash, claim.impactedTxHash));
    if (isKnown) throw new Error('Claim already submitted');
    const headers = await this.messenger.call('ClaimsService:getRequestHeaders');
    return {
      data: claim,
      headers,
      method: 'POST',
      url: `${this.messenger.call('ClaimsService:getClaimsApiUrl')}/claims`,
    };
  }

  /** Resets the state when another wallet replaces this one. */
  clearState(): void {
    this.#clearings += 1;
    this.update(getDefaultClaimsControllerState);
  }
}
