/*
 * Derives the values of a content's inputs by name, with the inputs of a form grouped under the
 * form's name. One walk over the elements keeps at most one form open and collects its fields
 * until the walk leaves it. For each input the content's own value comes first, then a fitting old
 * value, then a default, with account and asset data supplied by the hooks. Names must be unique
 * within a form and at the top level, and a repeated name throws, so no partial state is returned.
 */
import {
  type AccountSelectorState,
  type AssetSelectorState,
  type FormState,
  type InputState,
  type InterfaceState,
  isOfKind,
  walkElements,
} from '@nembra/moxel-content';
import { getElementChildren, INPUT_KINDS, type MoxelElement } from '@nembra/moxel-sdk';
import {
  type CaipAccountId,
  type CaipAssetType,
  type CaipChainId,
  hasChainIdSupport,
  type InternalAccount,
  parseCaipAccountId,
  parseCaipAssetType,
  toCaipAccountId,
} from '@nembra/primitives';
import { INTERFACE_MESSAGES } from './messages';

/**
 * The lookups that depend on the wallet and on the Moxel. `accountsAssets` goes by account id, not
 * by address.
 */
export type StateHooks = {
  getAssetsState(): {
    assetsMetadata: Record<CaipAssetType, { name: string; symbol: string }>;
    accountsAssets: Record<string, CaipAssetType[]>;
  };
  /** Finds an account by its address or CAIP-10 id. */
  getAccountByAddress(address: string): InternalAccount | undefined;
  /**
   * Without a selected account, the default comes from `listAccounts`.
   */
  getSelectedAccount(): InternalAccount | undefined;
  /** The accounts on the given chains, or all accounts. */
  listAccounts(chainIds?: readonly CaipChainId[]): InternalAccount[];
  moxelOwnsAccount(account: InternalAccount): boolean;
};

/**
 * `depth` is that of the form element itself and shows when the walk has left it. `fields` is a
 * Map because field names can be any text too.
 */
type OpenForm = { name: string; depth: number; fields: Map<string, InputState | null> };

/**
 * Builds the state of a content's inputs. Each input has the value that the content sets, or else its previous value,
 * or else its kind's default.
 */
export function constructState(
  oldState: InterfaceState | undefined,
  content: MoxelElement,
  hooks: StateHooks,
): InterfaceState {
  // Use a Map, because a name can be any text, even "__proto__".
  const state = new Map<string, InterfaceState[string]>();
  let form: OpenForm | undefined;

  // Does nothing when no form is open, so it can be called at any point of the walk.
  const closeForm = () => {
    if (form) state.set(form.name, Object.fromEntries(form.fields));
    form = undefined;
  };

  walkElements(content, (element, depth) => {
    // With a form at depth 1, its inputs are at depth 2 or more, and the next element at depth 1
    // closes it. This must come before the check for nesting, or a second form beside the first
    // would be refused.
    if (form && depth <= form.depth) closeForm();
    if (isOfKind(element, 'Form')) {
      if (form) throw new Error(INTERFACE_MESSAGES.nestedForm(element.props.name));
      if (state.has(element.props.name)) throw new Error(INTERFACE_MESSAGES.duplicateName(element.props.name));
      form = { name: element.props.name, depth, fields: new Map() };
      state.set(form.name, {});
    } else if (isInput(element)) {
      const { name } = element.props;
      // Inside a form only the form's own names count, so an input there may share its name with
      // one outside.
      const names = form?.fields ?? state;
      if (names.has(name)) throw new Error(INTERFACE_MESSAGES.duplicateName(name));
      // The old value is looked up under the same form name, so an input that moves into another
      // form starts anew.
      names.set(name, constructInputState(readOldState(oldState, name, form?.name), element, hooks));
    }
    return undefined;
  });
  // A form at the end of the content has no later element that would close it, and its fields
  // would be lost.
  closeForm();
  // Creates own properties even for "__proto__", which a plain assignment would not.
  return Object.fromEntries(state);
}

type InputElement = MoxelElement<(typeof INPUT_KINDS)[number]>;

/**
 * The cast is needed because `includes` on the typed list accepts only the listed kinds.
 */
function isInput(element: MoxelElement): element is InputElement {
  return (INPUT_KINDS as readonly string[]).includes(element.type);
}

/**
 * Own-property checks keep a name such as "constructor" from reading something inherited. The
 * result is undefined if the form is new or if its name belonged to a plain input.
 */
function readOldState(state: InterfaceState = {}, name: string, form?: string): unknown {
  const fields = form === undefined ? state : Object.hasOwn(state, form) ? state[form] : undefined;
  return fields && typeof fields === 'object' && Object.hasOwn(fields, name) ? (fields as FormState)[name] : undefined;
}

function constructInputState(old: unknown, element: InputElement, hooks: StateHooks): InputState | null {
  // `??` passes over null and undefined only, so a `checked` of false or an empty text set by the
  // content still wins over what the user entered.
  return (
    getElementValue(element, hooks) ?? (fits(element, old) ? old : undefined) ?? getDefaultValue(element, hooks) ?? null
  );
}

/**
 * Null and undefined both mean that the content gives no usable value, and the caller goes on to
 * the old one.
 */
function getElementValue(element: InputElement, hooks: StateHooks): InputState | null | undefined {
  if (isOfKind(element, 'Checkbox')) return element.props.checked;
  if (isOfKind(element, 'AssetSelector')) return getAssetSelectorStateValue(element.props.value, hooks);
  if (isOfKind(element, 'AddressInput')) {
    const { chainId, value } = element.props;
    // Chain 'eip155:1' and value '0xabc' become 'eip155:1:0xabc'.
    return value ? toCaipAccountId(chainId, value) : null;
  }
  if (isOfKind(element, 'AccountSelector')) {
    const { value, hideExternalAccounts, chainIds } = element.props;
    const account = value && hooks.getAccountByAddress(value);
    // A value that names an unknown account, or a foreign one where those are hidden, is ignored
    // and does not fail.
    if (!account || (hideExternalAccounts && !hooks.moxelOwnsAccount(account))) return null;
    return formatAccountSelectorStateValue(account, chainIds);
  }
  return (element.props as { value?: string }).value;
}

/** An input with the same name may have been of another kind, or have had other options. */
function fits(element: InputElement, old: unknown): old is InputState {
  switch (element.type) {
    case 'Checkbox':
      return typeof old === 'boolean';
    case 'Dropdown':
    case 'RadioGroup':
    case 'Selector':
      // A choice that the new content no longer offers is dropped. The cast is only for the type,
      // since other values are simply not found.
      return listOptionValues(element).includes(old as string);
    case 'AccountSelector':
      // Account and asset selections are both objects and are told apart by their keys.
      return typeof old === 'object' && old !== null && 'accountId' in old;
    case 'AssetSelector':
      return typeof old === 'object' && old !== null && 'asset' in old;
    default:
      return typeof old === 'string';
  }
}

function getDefaultValue(element: InputElement, hooks: StateHooks): InputState | null | undefined {
  if (isOfKind(element, 'Checkbox')) return false;
  if (isOfKind(element, 'AccountSelector')) return getDefaultAccount(element.props, hooks);
  if (isOfKind(element, 'AssetSelector')) return getDefaultAsset(element.props, hooks);
  // The first option counts as chosen. Without options this is undefined, which the caller turns
  // into null.
  return ['Dropdown', 'RadioGroup', 'Selector'].includes(element.type) ? listOptionValues(element)[0] : null;
}

function listOptionValues(element: MoxelElement): string[] {
  // Children that are not elements are skipped, and the options keep their order.
  return getElementChildren(element).flatMap((option) =>
    typeof option === 'object' ? [(option.props as { value: string }).value] : [],
  );
}

function getDefaultAccount(
  { chainIds, hideExternalAccounts }: MoxelElement<'AccountSelector'>['props'],
  hooks: StateHooks,
): AccountSelectorState | null {
  const isOffered = (account: InternalAccount) => !hideExternalAccounts || hooks.moxelOwnsAccount(account);
  const selected = hooks.getSelectedAccount();
  const isSuitable =
    selected && isOffered(selected) && (!chainIds?.length || hasChainIdSupport(selected.scopes, chainIds));
  // If the selected account does not serve the requested chains or is hidden, the first offered
  // one from the list is taken. If there is none, the result is null.
  const account = isSuitable ? selected : hooks.listAccounts(chainIds).find(isOffered);
  return account ? formatAccountSelectorStateValue(account, chainIds) : null;
}

/** The account's CAIP-10 ids on the requested chains, or on all its chains. */
export function formatAccountSelectorStateValue(
  account: InternalAccount,
  chainIds: readonly CaipChainId[] = [],
): AccountSelectorState {
  const served = chainIds.filter((chainId) => hasChainIdSupport(account.scopes, [chainId]));
  // Requested chains that the account does not serve are left out: for chains A and B and an
  // account on A, only the id on A remains. The list can thus be empty.
  const chains = chainIds.length > 0 ? served : (account.scopes as CaipChainId[]);
  return { accountId: account.id, addresses: chains.map((chainId) => toCaipAccountId(chainId, account.address)) };
}

/**
 * Null if no asset is given or its metadata is unknown, so an unknown value in the content leads
 * to the old or default one.
 */
function getAssetSelectorStateValue(asset: CaipAssetType | undefined, hooks: StateHooks): AssetSelectorState | null {
  const metadata = asset && hooks.getAssetsState().assetsMetadata[asset];
  return metadata ? { asset, name: metadata.name, symbol: metadata.symbol } : null;
}

function getDefaultAsset(
  { addresses, chainIds }: MoxelElement<'AssetSelector'>['props'],
  hooks: StateHooks,
): AssetSelectorState | null {
  const { accountsAssets } = hooks.getAssetsState();
  const ownChainIds = addresses.map((accountId: CaipAccountId) => parseCaipAccountId(accountId).chainId);
  const wanted = chainIds?.length ? ownChainIds.filter((chainId) => chainIds.includes(chainId)) : ownChainIds;
  // The first address alone decides whose assets are searched, while the chains of all addresses
  // count for the native asset.
  const [accountId] = addresses;
  const account = accountId && hooks.getAccountByAddress(accountId);
  // An unknown account makes the whole construction fail here, whereas an account selector would
  // get null. This is reached only when neither the content nor the old state gives a value.
  if (!account) throw new Error(INTERFACE_MESSAGES.accountUnknown(`${accountId}`));
  const assets = accountsAssets[account.id] ?? [];
  // In asset ids, 'slip44' marks a chain's native coin. With a token listed before SOL, this still
  // finds SOL.
  const native = assets.find((asset) => {
    const { chainId, assetNamespace } = parseCaipAssetType(asset);
    return assetNamespace === 'slip44' && wanted.includes(chainId);
  });
  return getAssetSelectorStateValue(native ?? assets[0], hooks);
}
