import type { HoldingFields, RateFields } from '@nembra/asset-views';
import type { AssetsControllerState } from '@nembra/assets-controller';
import { BaseController, type StateMetadata } from '@nembra/controller-host';
import { isEqualJson } from '@nembra/primitives';
import type { ShellMessenger } from './types';

export type ShellOptions<Name extends string> = {
  messenger: ShellMessenger<Name>;
  /** A deprecated shell publishes an empty state, but still forwards its method calls. */
  isDeprecated(): boolean;
};

/**
 * Defines how a shell's state is derived. `derive` runs again only when a field of the result of `read` is a new
 * object.
 */
export type ShellView<Name extends string, Source, State> = {
  name: Name;
  empty: State;
  read(messenger: ShellMessenger<string>): Source;
  derive(source: Source): State;
};

const derived = { persist: false, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: false };

export class AssetShell<Name extends string, State extends object, Source extends object> extends BaseController<
  Name,
  State,
  ShellMessenger<Name>
> {
  readonly #view: ShellView<Name, Source, State>;
  readonly #isDeprecated: () => boolean;
  #source: Source | undefined;
  #isAwake = false;

  constructor(view: ShellView<Name, Source, State>, { messenger, isDeprecated }: ShellOptions<Name>) {
    const metadata = Object.fromEntries(
      Object.keys(view.empty).map((field) => [field, derived]),
    ) as StateMetadata<State>;
    super({ name: view.name, metadata, messenger, state: view.empty });
    this.#view = view;
    this.#isDeprecated = isDeprecated;
    // Derive nothing before the first unlock: no token is shown then, and deriving is slow because it checksums every
    // address.
    const wake = () => {
      this.#isAwake = true;
      this.follow();
    };
    messenger.subscribe('KeyringController:unlock', wake);
    messenger.subscribe('AssetsController:stateChange', wake);
  }

  protected follow(): void {
    if (!this.#isAwake) return;
    const previous = this.#source;
    const source = this.#isDeprecated() ? undefined : this.#view.read(this.messenger as ShellMessenger<string>);
    this.#source = source;
    if (
      source &&
      previous &&
      Object.entries(source).every(([field, value]) => previous[field as keyof Source] === value)
    )
      return;
    const state = source ? this.#view.derive(source) : this.#view.empty;
    if (!isEqualJson(state, this.state)) this.update(() => state);
  }
}

export type Holdings = HoldingFields & Pick<AssetsControllerState, 'assetPreferences'>;
export type Rates = RateFields & Pick<AssetsControllerState, 'selectedCurrency'>;

export function readHoldings(messenger: ShellMessenger<string>): Holdings {
  const { assetsBalance, assetsInfo, customAssets, assetPreferences } = messenger.call('AssetsController:getState');
  const { accounts } = messenger.call('AccountsController:getState').internalAccounts;
  return { assetsBalance, assetsInfo, customAssets, assetPreferences, accounts };
}

export function readRates(messenger: ShellMessenger<string>): Rates {
  const { assetsPrice, assetsInfo, selectedCurrency } = messenger.call('AssetsController:getState');
  const { networkConfigurationsByChainId } = messenger.call('NetworkController:getState');
  return { assetsPrice, assetsInfo, selectedCurrency, networkConfigurationsByChainId };
}
