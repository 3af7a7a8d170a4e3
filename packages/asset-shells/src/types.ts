import type { AccountTreeControllerActions } from '@nembra/account-tree-controller';
import type { AccountsControllerActions, AccountsControllerEvents } from '@nembra/accounts-controller';
import type { AssetsControllerActions, AssetsControllerEvents } from '@nembra/assets-controller';
import type { ControllerGetStateAction, ControllerStateChangeEvent, Messenger } from '@nembra/controller-host';
import type { NetworkControllerActions, NetworkControllerEvents } from '@nembra/network-controller';

type Shell = { name: string; state: object };

export type ShellActions<Controller extends Shell> = ControllerGetStateAction<Controller['name'], Controller['state']>;
export type ShellEvents<Controller extends Shell> = ControllerStateChangeEvent<Controller['name'], Controller['state']>;

/** What shells use of others; the allow-list of each names its share. */
export type ShellMessenger<Name extends string> = Messenger<
  Name,
  AccountsControllerActions | AccountTreeControllerActions | AssetsControllerActions | NetworkControllerActions,
  AccountsControllerEvents | AssetsControllerEvents | NetworkControllerEvents
>;
