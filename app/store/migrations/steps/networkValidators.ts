/*
 * Checks the stored network controllers and enables the selected network where no eip155 flag is
 * set. The two controller guards stop at the first problem, report it and return false. The
 * validate functions take a controller out of the root state and return that same record if its
 * guard accepts it. enableSelectedNetwork needs both records and writes into the second one, so
 * the change lands in the record that was checked.
 */
import { isHex, isRecord } from '@nembra/primitives';
import { recordAt, recordsOf, report, type StepContext, type Stored } from './defineMigration';

type StoredNetworks = Stored & { networkConfigurationsByChainId: Stored; selectedNetworkClientId: string };
type StoredEnablement = Stored & { enabledNetworkMap: { eip155: Record<string, boolean> } };

const NETWORKS = 'Migration 111: Invalid NetworkController state:';
const ENABLEMENT = 'Migration 111: Invalid NetworkEnablementController state:';

/**
 * A missing controller is reported here, whereas validateNetworkEnablementController passes over
 * its absence in silence.
 */
export function validateNetworkController(state: unknown): StoredNetworks | undefined {
  const bg = recordAt(state, 'engine', 'backgroundState');
  if (!bg || !Object.hasOwn(bg, 'NetworkController')) {
    report(`${NETWORKS} missing NetworkController`);
    return undefined;
  }
  return isValidNetworkControllerState(bg.NetworkController) ? bg.NetworkController : undefined;
}

export function validateNetworkEnablementController(state: unknown): StoredEnablement | undefined {
  const bg = recordAt(state, 'engine', 'backgroundState');
  if (!bg || !Object.hasOwn(bg, 'NetworkEnablementController')) return undefined;
  const controller = bg.NetworkEnablementController;
  return isValidNetworkEnablementControllerState(controller) ? controller : undefined;
}

export function isValidNetworkControllerState(value: unknown): value is StoredNetworks {
  if (!isRecord(value)) return refuse(`${NETWORKS} NetworkController state is not an object: '${typeof value}'`);
  const { networkConfigurationsByChainId: byChainId, selectedNetworkClientId } = value;
  // Checked by key, not by value, so that a missing property and one with an unusable value get
  // different messages.
  if (!Object.hasOwn(value, 'networkConfigurationsByChainId')) {
    return refuse(`${NETWORKS} missing networkConfigurationsByChainId property`);
  }
  // An empty record passes, since every is true for no keys. Otherwise a single key that is not
  // hex refuses the whole controller.
  if (!isRecord(byChainId) || !Object.keys(byChainId).every(isHex)) {
    return refuse(`${NETWORKS} networkConfigurationsByChainId is not a valid Record<Hex, unknown>`);
  }
  if (!Object.hasOwn(value, 'selectedNetworkClientId')) {
    return refuse(`${NETWORKS} missing selectedNetworkClientId property`);
  }
  return (
    typeof selectedNetworkClientId === 'string' ||
    refuse(`${NETWORKS} selectedNetworkClientId is not a string: '${typeof selectedNetworkClientId}'`)
  );
}

export function isValidNetworkEnablementControllerState(value: unknown): value is StoredEnablement {
  if (!isRecord(value)) return refuse(`${ENABLEMENT} '${typeof value}'`);
  const { enabledNetworkMap } = value;
  const path = 'NetworkEnablementController.enabledNetworkMap';
  if (!Object.hasOwn(value, 'enabledNetworkMap')) return refuse(`${ENABLEMENT} missing property enabledNetworkMap.`);
  if (!isRecord(enabledNetworkMap)) {
    return refuse(`${ENABLEMENT} ${path} is not an object: ${typeof enabledNetworkMap}.`);
  }
  if (!Object.hasOwn(enabledNetworkMap, 'eip155')) return refuse(`${ENABLEMENT} ${path} missing property Eip155.`);
  return (
    isMapOfFlags(enabledNetworkMap.eip155) || refuse(`${ENABLEMENT} ${path}[Eip155] is not a valid enabledNetworkMap.`)
  );
}

/**
 * Reports nothing, unlike the controller guards, so it can serve as a filter in a search. The
 * chain id may lack its 0x prefix, an empty list of endpoints passes, and the block explorer index
 * may be absent.
 */
export function isValidNetworkConfiguration(value: unknown): boolean {
  return (
    isRecord(value) &&
    typeof value.chainId === 'string' &&
    /^(0x)?[\da-f]+$/i.test(value.chainId) &&
    Array.isArray(value.rpcEndpoints) &&
    value.rpcEndpoints.every(isValidEndpoint) &&
    typeof value.name === 'string' &&
    typeof value.nativeCurrency === 'string' &&
    Array.isArray(value.blockExplorerUrls) &&
    value.blockExplorerUrls.every((url) => typeof url === 'string') &&
    typeof value.defaultRpcEndpointIndex === 'number' &&
    ['undefined', 'number'].includes(typeof value.defaultBlockExplorerUrlIndex)
  );
}

/** Whether more than one network is enabled, so that the wallet shows all of them together. */
export function isAllPopularNetworksEnabled(enabledNetworkMap: unknown): boolean {
  if (!isRecord(enabledNetworkMap)) return false;
  // Counts flags across all namespaces and skips any namespace whose value is not a map of
  // booleans. Example: one true under eip155 and one true under another namespace make two, so the
  // result is true.
  const flags = Object.values(enabledNetworkMap)
    .filter(isMapOfFlags)
    .flatMap((map) => Object.values(map));
  return flags.filter((isEnabled) => isEnabled).length > 1;
}

/** Enables the selected network if none is enabled. */
export function enableSelectedNetwork({ root }: StepContext): void {
  const networks = validateNetworkController(root);
  const enablement = validateNetworkEnablementController(root);
  // With exactly one network enabled the code goes on, because that one may belong to another
  // namespace; the check at the end looks at eip155 alone.
  if (!networks || !enablement || isAllPopularNetworksEnabled(enablement.enabledNetworkMap)) return;
  const { eip155 } = enablement.enabledNetworkMap;
  // Finds the chain with an endpoint whose client id is the selected one. Invalid configurations
  // are passed over, and the empty array leaves chainId undefined when nothing matches.
  const [chainId] =
    recordsOf(networks.networkConfigurationsByChainId).find(
      ([, configuration]) =>
        isValidNetworkConfiguration(configuration) &&
        recordsOf(configuration.rpcEndpoints).some(
          ([, { networkClientId }]) => networkClientId === networks.selectedNetworkClientId,
        ),
    ) ?? [];
  // Example: with eip155 as { '0x1': false } and the selected client on '0x1', the flag becomes
  // true. If any eip155 flag is already true, the map stays as it is.
  if (chainId && !Object.values(eip155).includes(true)) eip155[chainId] = true;
}

function isValidEndpoint(value: unknown): boolean {
  return (
    isRecord(value) && [value.networkClientId, value.type, value.url].every((member) => typeof member === 'string')
  );
}

/**
 * An empty record counts as a map of flags, so an eip155 map without entries is valid and can
 * still receive the selected chain.
 */
function isMapOfFlags(value: unknown): value is Record<string, boolean> {
  return isRecord(value) && Object.values(value).every((flag) => typeof flag === 'boolean');
}

/**
 * The literal type false lets the guards return this call directly or put it after ||, so that
 * reporting and refusing are one expression.
 */
function refuse(message: string): false {
  report(message);
  return false;
}
