/*
 * Files tokens by chain and then by account, and finds the selected chain and account for this and
 * other steps. fileTokensByChain first brings each stored collection into that order with
 * turnAround, then adds the former list of the current selection.
 */
import { ChainId } from '@nembra/network-controller';
import { isRecord, isSameHex, isValidHexAddress } from '@nembra/primitives';
import { recordAt, recordsOf, type StepContext, type Stored } from './defineMigration';

/** The former lists of the selected account on the selected network, with the fields that replace them. */
const CURRENT_LISTS = { tokens: 'allTokens', detectedTokens: 'allDetectedTokens', ignoredTokens: 'allIgnoredTokens' };

/** Stores every token by chain and then by account. Existing entries are kept. */
export function fileTokensByChain({ bg }: StepContext): void {
  const controller = recordAt(bg, 'TokensController');
  if (!controller) return;
  const chainId = findSelectedChainId(bg);
  const address = findSelectedAddress(bg);
  for (const [current, all] of Object.entries(CURRENT_LISTS)) {
    // Must come before the merge, which looks up the chain as the outer key. It also happens when
    // there is no current list to add.
    if (isRecord(controller[all])) controller[all] = turnAround(controller[all]);
    const list = controller[current];
    if (!Array.isArray(list) || list.length === 0 || !chainId || !address) continue;
    const filed = isRecord(controller[all]) ? controller[all] : {};
    const ofChain = isRecord(filed[chainId]) ? filed[chainId] : {};
    const known = Array.isArray(ofChain[address]) ? ofChain[address] : [];
    // Known tokens stay first and win over listed ones with the same address. Example: known [A]
    // and list [A, B] give [A, B].
    const added = list.filter((token) => !known.some((other) => isSameHex(addressOf(other), addressOf(token))));
    controller[all] = { ...filed, [chainId]: { ...ofChain, [address]: [...known, ...added] } };
  }
}

/** Converts lists by account and network into lists by chain and account. */
function turnAround(lists: Stored): Stored {
  const turned: Record<string, Stored> = {};
  const put = (chainId: string, address: string, list: unknown) => {
    // The earlier entries are spread last, so the first list put for a chain and account is kept.
    turned[chainId] = { [address]: list, ...turned[chainId] };
  };
  for (const [outer, inner] of recordsOf(lists)) {
    for (const [key, list] of Object.entries(inner)) {
      // An outer key that is not an address is taken as the chain, and its order stays. Otherwise
      // the two keys change places: { account: { network: list } } becomes { chain: { account:
      // list } }.
      if (!isValidHexAddress(outer)) put(outer, key, list);
      else put(toChainId(key), outer, list);
    }
  }
  return turned;
}

export function findSelectedChainId(bg: Stored): string | undefined {
  const controller = recordAt(bg, 'NetworkController');
  const entry = recordsOf(controller?.networkConfigurationsByChainId).find(([, { rpcEndpoints }]) =>
    recordsOf(rpcEndpoints).some(([, { networkClientId }]) => networkClientId === controller?.selectedNetworkClientId),
  );
  return entry?.[0];
}

export function findSelectedAddress(bg: Stored): string | undefined {
  const accounts = recordAt(bg, 'AccountsController', 'internalAccounts');
  const account = recordAt(accounts, 'accounts', String(accounts?.selectedAccount));
  // Falls back to the preferences only if the account has no address at all; an empty string is
  // not replaced and ends as undefined.
  const address = account?.address ?? recordAt(bg, 'PreferencesController')?.selectedAddress;
  return typeof address === 'string' && address !== '' ? address : undefined;
}

/**
 * Entries may be token objects or bare addresses, and both must be comparable.
 */
const addressOf = (token: unknown) => {
  const address = isRecord(token) ? token.address : token;
  return typeof address === 'string' ? address : undefined;
};

/**
 * Translates known network names to chain ids; any other key is kept as it is.
 */
const toChainId = (network: string) =>
  Object.hasOwn(ChainId, network) ? ChainId[network as keyof typeof ChainId] : network;
