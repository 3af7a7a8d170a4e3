export { CaveatTypes } from '@nembra/caip25';
export { RestrictedMethods } from './constants';
export { Caip25EndowmentMissingError } from './errors';
export { getAuthorizedScopes } from './getAuthorizedScopes';
export { sortAddressesByLastSelected, sortMultichainAccountsByLastSelected } from './lastSelected';
export {
  addPermittedAccounts,
  getCaip25Value,
  getPermittedAccounts,
  getPermittedCaipChainIds,
  removeAccountsFromPermissions,
  removeChainFromPermissions,
  removePermittedAccounts,
  removePermittedChain,
  updatePermittedChains,
} from './permittedAccounts';
