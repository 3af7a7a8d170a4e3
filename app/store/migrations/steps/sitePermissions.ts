/*
 * Moves site permissions to origin keys and replaces the separate account and chain permissions
 * with a single CAIP-25 one. Both steps change the subjects of the PermissionController in place.
 * When a site has no chains of its own, joinSitePermissions derives one from a network client id:
 * that of the site if stored, else the globally selected one. getChainIdForNetworkClientId turns
 * that id into a chain and reports what it cannot read.
 */
import { getCaip25PermissionFromLegacyPermissions } from '@nembra/caip25';
import { ChainId } from '@nembra/network-controller';
import { isRecord } from '@nembra/primitives';
import { recordAt, recordsOf, report, type StepContext, type Stored } from './defineMigration';

type PermissionConstraint = {
  caveats: unknown[];
  date: number;
  id: string;
  invoker: string;
  parentCapability: string;
};

/**
 * An empty list of caveats is refused too, so joinSitePermissions leaves a site alone if its
 * account permission has none.
 */
export function isPermissionConstraint(value: unknown): value is PermissionConstraint {
  return (
    isRecord(value) &&
    Array.isArray(value.caveats) &&
    value.caveats.length > 0 &&
    typeof value.date === 'number' &&
    typeof value.id === 'string' &&
    typeof value.invoker === 'string' &&
    typeof value.parentCapability === 'string'
  );
}

/** Renames the permissions of sites from hosts to origins. Those of channels and Moxels have other names and stay. */
export function nameSitesByOrigin({ bg }: StepContext): void {
  const controller = recordAt(bg, 'PermissionController');
  if (!isRecord(controller?.subjects)) return;
  for (const [host, subject] of recordsOf(controller.subjects)) {
    if (!/^[a-z\d-]+(\.[a-z\d-]+)+(:\d+)?$/i.test(host)) continue;
    const origin = `https://${host}`;
    for (const [, permission] of recordsOf(subject.permissions)) permission.invoker = origin;
    // An entry already stored under the origin is kept, and the one under the host is then
    // discarded.
    controller.subjects[origin] ??= { ...subject, origin };
    delete controller.subjects[host];
  }
}

/** Merges the two former permissions of a site, for accounts and for chains, into one. */
export function joinSitePermissions({ bg }: StepContext): void {
  const selected = recordAt(bg, 'NetworkController')?.selectedNetworkClientId;
  const domains = recordAt(bg, 'SelectedNetworkController', 'domains') ?? {};
  for (const [origin, { permissions }] of recordsOf(recordAt(bg, 'PermissionController')?.subjects)) {
    // The account permission is deleted below, so a site that has been joined is skipped here on a
    // repeated run.
    if (!isRecord(permissions) || !isPermissionConstraint(permissions.eth_accounts)) continue;
    const { eth_accounts: accounts, 'endowment:permitted-chains': chains } = permissions;
    const ownChainIds = isPermissionConstraint(chains) ? readCaveat(chains, 'restrictNetworkSwitching') : [];
    // The site's own chains take precedence; a missing, invalid or empty chain permission leads to
    // the single chain of its network client.
    const chainIds = ownChainIds.length > 0 ? ownChainIds : [findChainId(bg, domains[origin], selected)];
    const { 'endowment:caip25': joined } = getCaip25PermissionFromLegacyPermissions({
      eth_accounts: {
        caveats: [
          { type: 'restrictReturnedAccounts', value: readCaveat(accounts, 'restrictReturnedAccounts') },
          { type: 'restrictNetworkSwitching', value: chainIds },
        ],
      },
    });
    // The joined permission inherits the id, date and invoker of the account permission. Fields
    // that the conversion returns come last and therefore replace the inherited ones.
    permissions['endowment:caip25'] = { ...accounts, parentCapability: 'endowment:caip25', ...joined };
    delete permissions.eth_accounts;
    delete permissions['endowment:permitted-chains'];
  }
}

function findChainId(bg: Stored, ofSite: unknown, selected: unknown): string | undefined {
  // Once a site has its own client id, that lookup is final: if it finds no chain, the global
  // selection is not tried.
  if (typeof ofSite === 'string') return getChainIdForNetworkClientId(bg, ofSite, 'network client ID of a site');
  return typeof selected === 'string'
    ? getChainIdForNetworkClientId(bg, selected, 'selectedNetworkClientId')
    : undefined;
}

/** The chain of a network client; undefined if any stored network is invalid. */
export function getChainIdForNetworkClientId(bg: Stored, networkClientId: string, label: string): string | undefined {
  const place = 'state.NetworkController.networkConfigurationsByChainId';
  let isReadable = true;
  let found: string | undefined;
  // Marks the state as unreadable without ending the loop, so that each malformed entry gets its
  // own report before the result is given up.
  const fail = (path: string, value: unknown) => {
    report(`Migration 76: typeof ${place}${path} is ${typeof value}`);
    isReadable = false;
  };
  const configurations = recordAt(bg, 'NetworkController', 'networkConfigurationsByChainId') ?? {};
  for (const [chainId, configuration] of Object.entries(configurations)) {
    if (!isRecord(configuration)) fail(`["${chainId}"]`, configuration);
    else if (!Array.isArray(configuration.rpcEndpoints)) {
      fail(`["${chainId}"].rpcEndpoints`, configuration.rpcEndpoints);
    } else {
      for (const endpoint of configuration.rpcEndpoints) {
        if (!isRecord(endpoint)) fail(`["${chainId}"].rpcEndpoints[]`, endpoint);
        else if (endpoint.networkClientId === networkClientId) found = chainId;
      }
    }
  }
  if (!isReadable) return undefined;
  if (found) return found;
  // Reached when no stored endpoint has this id, for ids that are themselves names in the ChainId
  // table. hasOwn keeps inherited names such as 'toString' from matching.
  if (Object.hasOwn(ChainId, networkClientId)) return ChainId[networkClientId as keyof typeof ChainId];
  report(`Migration 76: No chainId found for ${label} "${networkClientId}"`);
  return undefined;
}

/**
 * Uses the first caveat of the type; a missing caveat or a value that is not an array gives an
 * empty list.
 */
function readCaveat({ caveats }: PermissionConstraint, type: string): unknown[] {
  const value = recordsOf(caveats).find(([, caveat]) => caveat.type === type)?.[1].value;
  return Array.isArray(value) ? value : [];
}
