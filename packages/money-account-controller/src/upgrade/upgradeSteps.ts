/*
 * Holds the steps that give the account its contract, store its signed delegations and register
 * the deposit intent. Each looks for its own result first, so an upgrade that stopped halfway can
 * start over and do only what is missing. The first step reads the chain through `askNode` and
 * reports success only once the account's code shows the contract. The other two rely on the lists
 * that the user's storage and the service return.
 */
import { wait } from '@nembra/controller-host';
import { createDelegation } from '@nembra/delegation-controller';
import { type Hex, isHex, isSameHex, readAmount, toHex } from '@nembra/primitives';
import { DELEGATION_PREFIX, decodeAuthorizationSignature } from '@nembra/transaction-controller';
import { isPlanned, makeHasVedaRedeemerCaveat, planDelegations } from './delegations';
import { TerminalUpgradeError } from './errors';
import type { UpgradeStep, UpgradeStepContext } from './steps';

const LOOK_MS = 1_500;
const MOST_LOOKS = 20;

/** Makes the account run the wallet's own delegation contract. The service pays for the transaction. */
export const upgradeAccountStep: UpgradeStep = {
  name: 'upgrade-account',

  async run(context) {
    const { address, messenger, plan } = context;
    const { chainId } = plan.vault;
    // This throws when the account runs another contract, so nothing is signed in that case.
    if (await isUpgraded(context)) return 'already-done';
    // With chain id 0, the authorization would be valid on every chain.
    if (!(Number(chainId) > 0)) throw new TerminalUpgradeError('The account can only be upgraded on one chain');
    // Pending transactions are counted too, so the authorization does not take a nonce that one of
    // them will use up.
    const nonce = readAmount(await askNode(context, 'eth_getTransactionCount', [address, 'pending']));
    if (nonce === undefined) throw new Error('The nonce of the account is not known');
    const signature = await messenger.call('KeyringController:signEip7702Authorization', {
      chainId: Number(chainId),
      contractAddress: plan.delegationContract,
      from: address,
      nonce: Number(nonce),
    });
    const authorization = {
      address: plan.delegationContract,
      chainId,
      nonce: toHex(nonce),
      ...decodeAuthorizationSignature(signature as Hex),
    };
    await messenger.call('KravoApiService:createUpgrade', { address, chainId, authorization });
    // Twenty looks with 1,500 ms after each make about 30 seconds of waiting, plus the time of the
    // requests. Running out is not terminal: if the transaction arrives later, the next run finds
    // the account upgraded.
    for (let look = 0; look < MOST_LOOKS; look += 1) {
      if (await isUpgraded(context)) return 'completed';
      await wait(LOOK_MS);
    }
    throw new Error('The upgrade has not arrived on the chain yet');
  },
};

async function isUpgraded(context: UpgradeStepContext): Promise<boolean> {
  const { address, plan } = context;
  const code = await askNode(context, 'eth_getCode', [address, 'latest']);
  if (code === '0x') return false;
  if (!isHex(code)) throw new Error('The code of the account could not be read');
  // A delegated account's code is the prefix followed by the contract's address, so cutting off
  // the prefix leaves the address to compare. Any other code, even with the right prefix, ends in
  // the terminal error.
  const contract: Hex = `0x${code.slice(DELEGATION_PREFIX.length)}`;
  if (code.toLowerCase().startsWith(DELEGATION_PREFIX) && isSameHex(contract, plan.delegationContract)) return true;
  throw new TerminalUpgradeError('The account already runs another contract');
}

async function askNode({ messenger, plan }: UpgradeStepContext, method: string, params: unknown[]): Promise<unknown> {
  const id = messenger.call('NetworkController:findNetworkClientIdByChainId', plan.vault.chainId);
  const { blockTracker, provider } = messenger.call('NetworkController:getNetworkClientById', id);
  // Without this, the client may answer for a block that is many seconds old.
  await blockTracker.checkForLatestBlock();
  return provider.request({ method, params });
}

/** Authorises the service to move incoming money into the vault, and nothing else. */
export const signDelegationsStep: UpgradeStep = {
  name: 'sign-delegations',

  async run({ address, messenger, plan, redeemer }) {
    const { chainId } = plan.vault;
    const hasRedeemer = makeHasVedaRedeemerCaveat(plan.environment.caveatEnforcers.RedeemerEnforcer as Hex, redeemer);
    // Delegations for an earlier redeemer drop out here, so after a change of redeemer both are
    // signed again.
    const stored = (await messenger.call('AuthenticatedUserStorageService:listDelegations')).filter(hasRedeemer);
    const missing = planDelegations(plan, redeemer).filter((planned) => !stored.some(isPlanned(address, planned)));
    // Each delegation is signed, verified and stored before the next one begins. If the second
    // fails, the first is already stored, and the next run has only one left to sign.
    for (const { caveats, kind } of missing) {
      const delegation = createDelegation({ from: address, to: redeemer, caveats });
      const signature = await messenger.call('DelegationController:signDelegation', { chainId, delegation });
      const signedDelegation = { ...delegation, signature };
      // Verification must come before storing, because a stored delegation with the planned limits
      // counts as done on later runs.
      const { valid } = await messenger.call('KravoApiService:verifyDelegation', { chainId, signedDelegation });
      if (!valid) throw new TerminalUpgradeError('The service does not accept the delegation');
      await messenger.call('AuthenticatedUserStorageService:createDelegation', {
        signedDelegation,
        metadata: { chainId, kind },
      } as never);
    }
    return missing.length > 0 ? 'completed' : 'already-done';
  },
};

/** Asks the service to start using the authorised calls. */
export const registerIntentsStep: UpgradeStep = {
  name: 'register-intents',

  async run({ address, messenger, plan }) {
    const { chainId } = plan.vault;
    const known = await messenger.call('KravoApiService:getIntentsByAddress', address);
    // A deposit intent for another chain does not count, so a vault on a new chain gets its own.
    if (known.some((intent) => intent.kind === 'deposit' && isSameHex(intent.chainId, chainId))) return 'already-done';
    await messenger.call('KravoApiService:createIntents', { address, chainId, intents: [{ kind: 'deposit' }] });
    return 'completed';
  },
};
